#pragma once

#include "engine/object/Component.h"

// The card that hides the reward of a streak.
// Stand-in: it has no looks, and doesn't shake.
class SharedFireModeCard : public engine::Component {
    REGISTERED;

public:
    void playShakeAnimation() {}
};
