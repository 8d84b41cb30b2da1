#pragma once

#include "ui/animation/SimpleSpriteAnimatorUI.h"

// The sputtering end of a lit fuse: its `_sprites`, ten a second. The template "effects/fuse" is one.
class FuseAnimation : public SimpleSpriteAnimatorUI {
    REGISTERED;

public:
    FuseAnimation() { _time = 0.1f; }
};
