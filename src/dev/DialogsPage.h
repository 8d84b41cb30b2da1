#pragma once

#include "ui/bars/ModalStackMain.h"

// For pages such as dev/dialogs: the main screen's stack, with a board in place of the lobby.
class DialogsPage : public ModalStackMain {
    REGISTERED;

private:
    Modal makeLobby() override;

    std::string _board = "dev/dialogs/board";
};
