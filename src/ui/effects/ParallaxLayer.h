#pragma once

#include "engine/draw/RawImage.h"

// A layer of scenery that follows a pan at its own speed. With `_autoLoopPatternImage` a pattern rolls through it for
// ever, once in `_parallaxSpeed` seconds.
class ParallaxLayer : public engine::Component {
    REGISTERED;

public:
    // Moves it by that way times its speed.
    void updatePositionHorizontal(float positionX);
    float startingPosition() const { return _startingPosition; } // its local x

    void started() override;

private:
    float _parallaxSpeed = 1;
    engine::Ref<engine::RawImage> _autoLoopPatternImage;
    float _startingPosition = 0;
};
