#pragma once

#include "ui/modals/MonoModal.h"

// The base of every full screen under the top bar. Write its class like a dialog's (see `MonoModal`), begin its
// template with "modal/page", and show it with
//
//     ModalStack::Current()->push(ModalFriends::Make());
//
// It leaves by the stack's `pop`, as the bar's back button and the back key do it. A plain `close` would leave its
// entry behind.
class StackableModal : public MonoModal {
    REGISTERED;

public:
    using MonoModal::make;
    engine::Ref<StackableModal> make();

    virtual void toBackground() {} // another screen is pushed over it
    virtual void toTop() {}        // it is in front, for the first time or again
    // How the stack closes it. An override may play a transition first, and calls `close` at its end.
    virtual void stackClose() { close(); }
};
