#pragma once

#include "engine/motion/AuthoredTween.h"

// The engine's authored tween under the name by which the game's screens refer to it.
class QuickTweenComponent : public engine::AuthoredTween {
    REGISTERED;
};
