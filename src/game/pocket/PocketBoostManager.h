#pragma once

#include "engine/object/Component.h"

class SharedPowerupUI;

// Rewards the use of pocket cards: each one lights a stud on the power-up panel, and the last stud starts the pocket
// power, which deals extra cards onto the table. A component of the play context, so it counts through all rounds of
// one game. The settings say whether it is on, how many cards it takes, and whether it can fire again.
class PocketBoostManager : public engine::Component {
    REGISTERED;

public:
    void init(); // once, when the game's views exist
    // Both take the rank of the pocket card that was played.
    void pocketUsed(int pocketNum);
    void usePocketReward(int pocketNum);

private:
    bool _active = false;
    bool _stackable = false;
    int _boostTarget = 0;
    int _pocketCount = 0; // since the game began, or the power last fired
    engine::Ref<SharedPowerupUI> _powerupUI;
};
