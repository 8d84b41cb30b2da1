/*
 * Closes a modal once, destroying its object before telling the listeners of `onClose`.
 */
#include "ui/MonoModal.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(MonoModal, MonoStateMachine) {
    method("close", &MonoModal::close);
}

void MonoModal::close() {
    if (!handle().exists())
        return; // closed already
    object().destroy();
    onClose.raise();
}
