#pragma once

#include "core/states/MonoStateMachine.h"

// The bar with the way back to a running game. It slides down while the game's stack holds a screen.
class SharedTopGameStackBar : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedTopGameStackBar> Make();
    engine::Ref<SharedTopGameStackBar> make() { return this; }

    void tapBack() { onBackPressed.raise(); }
    void onStackSizeChanged(int size);

    engine::Event<> onBackPressed;

    void started() override;

private:
    struct StateIdle;
    struct StateStack;

    void slide(bool shown);

    Object _bar;
    Object _label;
};
