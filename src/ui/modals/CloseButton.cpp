/*
 * Looks up the hierarchy for a `MonoModal` and closes it; without one, a tap does nothing.
 */
#include "ui/modals/CloseButton.h"

#include "engine/object/Register.h"
#include "ui/modals/MonoModal.h"

using namespace engine;

REGISTER(CloseButton, Component) {
    method("tapClose", &CloseButton::tapClose);
}

void CloseButton::tapClose() {
    if (const auto modal = object().componentAbove<MonoModal>())
        modal->close();
}
