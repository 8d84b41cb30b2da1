#include "social/inbox/ModalMessages.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalMessages, StackableModal) {}

Ref<ModalMessages> ModalMessages::Make() {
    return nullptr;
}
