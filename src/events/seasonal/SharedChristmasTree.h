#pragma once

#include "core/states/MonoStateMachine.h"

// The advent calendar's tree: bare, then with lights, balls and decorations.
class SharedChristmasTree : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedChristmasTree> Make();

    // From 1 to 4, of which the last two look alike. Any other level changes nothing: a tree never becomes bare again.
    void setLevel(int level);

private:
    struct StateLevel0 : MonoState {};
    struct StateLevel1 : MonoState {};
    struct StateLevel2 : MonoState {};
    struct StateLevel3 : MonoState {};

    engine::Ref<SharedChristmasTree> make();
};
