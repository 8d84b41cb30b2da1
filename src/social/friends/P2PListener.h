#pragma once

#include "engine/object/Component.h"

// Hears what other players' games tell this one (a letter, a friend request, "I am online", a wave) and shows it in the
// lobby, one `SharedToast` after the other; elsewhere it is dropped. It also tells the player's friends that the player
// has come. The first component of this class starts it, for the rest of the run.
class P2PListener : public engine::Component {
    REGISTERED;

public:
    // In between, toasts wait. Pauses nest.
    static void PauseToasts();
    static void UnpauseToasts();

    void created() override;
};
