#include "ui/modals/StackableModal.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(StackableModal, MonoModal) {}

Ref<StackableModal> StackableModal::make() {
    MonoModal::make();
    return this;
}
