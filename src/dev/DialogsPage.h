#pragma once

#include "ui/bars/ModalStackMain.h"

// The page dev/dialogs: the main screen's stack, with a `DialogsBoard` in place of the lobby.
class DialogsPage : public ModalStackMain {
    REGISTERED;

private:
    Modal makeLobby() override;
};
