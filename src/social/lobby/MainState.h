#pragma once

#include "core/states/MonoStateMachine.h"

// Mirrors the `MainQueue` on its object as two states, for tutorials and templates that wait for a calm lobby.
// The lobby's own tutorial begins then.
class MainState : public MonoStateMachine {
    REGISTERED;

public:
    struct StateMainQueue;
    struct StateIdle : ParentState<MainState> {};

    bool isLobbyInFront() const; // no dialog or page lies over it

protected:
    void onCreation() override;
};
