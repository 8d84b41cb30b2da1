#include "ui/MonoModal.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(MonoModal, MonoStateMachine) {
    method("close", &MonoModal::close);
}

void MonoModal::close() {
    object().destroy();
    onClose.raise();
}
