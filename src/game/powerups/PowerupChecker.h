#pragma once

#include "core/states/Hook.h"
#include "engine/object/Component.h"

// Before a game, tells the player whose power-ups have run low, at most once in "low_powerup_cooldown" seconds. Put it
// on the lobby. It only holds the game's start up while its dialog is open, and never stops it.
class PowerupChecker : public engine::Component {
    REGISTERED;

public:
    void started() override;
    void hookBeforePlay(const Hook::Ref &hook);

private:
    Hook::Ref _hook; // the start that waits for the dialog
};
