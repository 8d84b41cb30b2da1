/*
 * Makes the modal shown while signing in and hands the player's cancel to its maker.
 */
#include "platform/signin/ModalSigningIn.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ModalSigningIn, MonoModal) {
    method("tapCancel", &ModalSigningIn::tapCancel);
}

Ref<ModalSigningIn> ModalSigningIn::Make(std::function<void()> cancel) {
    const auto modal = create<ModalSigningIn>("modal/modalSigningIn", CanvasManager::Layer::TopMost);
    modal->_cancel = std::move(cancel);
    return modal;
}

void ModalSigningIn::tapCancel() {
    // Emptied before the call, so a second tap finds nothing to run.
    if (const auto cancel = std::exchange(_cancel, nullptr)) {
        interactabilityPause();
        cancel();
    }
}
