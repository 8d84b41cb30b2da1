#pragma once

#include "ui/modals/ModalStack.h"

class SharedTopBar;

// The stack of the main screen, on the layer `UI`: the player's lobby at the bottom, and the bar that the setting
// "shared_topbar" names above all.
class ModalStackMain : public ModalStack {
    REGISTERED;

public:
    // Reads the main screen's large templates, each in a frame of its own, so that its first frame only has to copy
    // them.
    static void ReadAhead(const engine::Owner &owner);

    std::shared_ptr<TypeRow> lobbyVariant;

    void created() override;
    void started() override;

protected:
    virtual Modal makeLobby();

private:
    engine::Ref<SharedTopBar> _topBar;
};
