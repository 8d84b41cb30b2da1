#pragma once

#include "ui/modals/StackableModal.h"

// The main screen, at the bottom of the stack under the top bar.
// Stand-in: it has only the way to the next level.
class ModalLobby : public StackableModal {
    REGISTERED;

public:
    // From the template of the player's lobby style.
    static engine::Ref<StackableModal> Make(const std::string &templatePath);

    void tapPlay();

    Hook hookBeforePlay; // for what has a word to say before a game
};
