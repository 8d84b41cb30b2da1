#pragma once

#include "core/states/MonoStateMachine.h"

// Has the server open the packs of power-ups that the player owns or receives, for as long as its screen is there. It
// stands on the lobby and, for packs that are bought in the middle of a game, on the play context. While packs stay
// unopened it asks again, after a longer wait each time.
class PowerUpConverter : public MonoStateMachine {
    REGISTERED;

public:
    void started() override;

private:
    struct StateIdle;
    struct StateConverting;

    float _wait = 0; // seconds before the next request
};
