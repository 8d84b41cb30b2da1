/*
 * Takes a screen away through the current stack if that stack holds it, and closes it directly if
 * not.
 */
#include "ui/modals/StackableModal.h"

#include "engine/object/Register.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

REGISTER(StackableModal, MonoModal) {
    method("leave", &StackableModal::leave);
}

StackableModal::~StackableModal() = default;

Ref<StackableModal> StackableModal::make() {
    // Hides the base's `make` only to return the narrower type.
    MonoModal::make();
    return this;
}

void StackableModal::leave() {
    if (const auto stack = ModalStack::Current(); stack && stack->holds(this))
        stack->remove(this);
    else
        close();
}
