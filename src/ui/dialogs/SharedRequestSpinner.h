#pragma once

#include "core/states/MonoStateMachine.h"

// The wheel that turns in a corner while the game server has kept the player waiting for a second or more. It is made
// once a process, and outlives scene loads.
class SharedRequestSpinner : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedRequestSpinner> Make();
    engine::Ref<SharedRequestSpinner> make() { return this; }

    void started() override;

protected:
    void onCreation() override;

private:
    struct StateIdle;
    struct StateDelay;
    struct StateVisible;

    void onActiveRequestCountChanged(int count);

    Object _art;
};
