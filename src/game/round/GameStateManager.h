#pragma once

#include "core/states/MonoStateMachine.h"

class PlayState;
class SharedObjectManager;

// Switches the listeners of all parts of a game on and off as a block. The order in which it does so is the order in
// which they hear of a play. A component of the play context, steered by `PlayState`.
class GameStateManager : public MonoStateMachine {
    REGISTERED;

public:
    void toGame();
    void toIdle();

    void started() override;

private:
    struct StateIdle;
    struct StateGame;

    engine::Ref<PlayState> _playState;
    engine::Ref<SharedObjectManager> _sharedObjectManager;
};
