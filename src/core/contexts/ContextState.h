#pragma once

#include "core/states/MonoStateMachine.h"

// Tells a screen context that its queue is through.
class ContextState : public MonoStateMachine {
    REGISTERED;

public:
    void onCreation() override;

protected:
    virtual void ready() = 0;

private:
    struct StateContextQueue;
};
