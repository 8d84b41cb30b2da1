#pragma once

#include "core/states/MonoStateMachine.h"

// The base of every cell of a list.
// Stand-in: only what animations need of it.
class MonoChicklet : public MonoStateMachine {
    REGISTERED;

public:
    void wasAddedToTray() { onAddedToTray.raise(); }

    engine::Event<> onAddedToTray;
};
