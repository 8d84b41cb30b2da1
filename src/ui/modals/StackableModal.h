#pragma once

#include "ui/modals/MonoModal.h"

// The base of every full screen under the top bar. Write its class like a dialog's (see `MonoModal`), begin its
// template with "modal/page", and show it with
//
//     ModalStack::Show(ModalFriends::Make());
//
// It leaves through the stack: by the bar's back button, the back key, or `leave`. A plain `close`, as a `CloseButton`
// calls it, would leave its entry behind, and the screen below in the background.
class StackableModal : public MonoModal {
    REGISTERED;

public:
    ~StackableModal() override;

    using MonoModal::make;
    engine::Ref<StackableModal> make();
    void leave(); // for its own buttons and code; on no stack, it just closes

    virtual void toBackground() {} // another screen is pushed over it
    virtual void toTop() {}        // it is in front, for the first time or again
    // How the stack closes it. An override may play a transition first, and calls `close` at its end.
    virtual void stackClose() { close(); }
};
