#pragma once

#include "ui/modals/MonoModal.h"

// The game can't reach its server or doesn't trust it, or the device has no room for what it does. The player decides
// when it tries again. Commands wait behind this dialog, so whatever else ends it, such as the back key or a scene
// load, tries again too.
class ModalConnectionError : public MonoModal {
    REGISTERED;

public:
    // While one is open, it takes the further tries too: one tap sends all that failed.
    static engine::Ref<ModalConnectionError> Make(std::function<void()> retry);
    // For whoever keeps taps from the screen: they have to let go when one opens.
    static engine::Event<> &OnOpen();
    void tapRetry() { close(); }
};
