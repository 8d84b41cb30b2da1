#pragma once

#include "ui/modals/MonoModal.h"

// Covers the game while the player connects an account. A success loads the scene anew, so nothing else, such as a
// paid game, may begin meanwhile. Whoever made it closes it.
class ModalSigningIn : public MonoModal {
    REGISTERED;

public:
    // `cancel` runs at most once, for the button or the back key.
    static engine::Ref<ModalSigningIn> Make(std::function<void()> cancel);

    void tapCancel();
    void processInput() override { tapCancel(); }

private:
    std::function<void()> _cancel;
};
