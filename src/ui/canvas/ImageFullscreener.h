#pragma once

#include "engine/draw/Image.h"

// Sizes a picture so that it covers the whole screen, the margins outside the safe area included.
class ImageFullscreener : public engine::Component {
    REGISTERED;

public:
    // May be called again, for another picture.
    void fixTheSize();

    void started() override;

private:
    void escapeMargins();

    engine::Ref<engine::Image> _referenceImage; // the own one when null
    bool _useOwnRectDimensions = false;         // in place of the sprite's
    bool _perserveAspect = false;               // what doesn't fit is cut off instead of squeezed
    bool _fixOnStart = true;
    bool _ignoreLayoutGroup = false;                  // stays centred on the safe area
    engine::Ref<engine::SceneObject> _animationLayer; // is scaled with the picture

    // What the last call did, and the next one takes back.
    float _scale = 1;
    glm::vec2 _shift{0};
    bool _fixed = false;
};
