#pragma once

#include "core/contexts/Game.h"

// Asks the staff whether the level that they have just tested shall be played.
// Stand-in: it asks nothing, and returns to the lobby.
class ModalPostGameApproval {
public:
    static void Make(int /*levelID*/, int /*drawCount*/, int /*longestStreak*/) {
        Game::Singleton()->reloadScene("contextMain");
    }
};
