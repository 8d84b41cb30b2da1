#pragma once

#include "engine/draw/RawImage.h"
#include "engine/motion/Tween.h"

// Scrolls the texture of a raw image by moving its window.
class PolishingUvRect : public engine::Component {
    REGISTERED;

public:
    // Evenly to the offset times `_scaleX` or `_scaleY`; at once with a duration of 0. The callback is never called.
    void playX(float xOffset, float duration, const std::function<void()> &callback = {});
    void playY(float yOffset, float duration, const std::function<void()> &callback = {});
    void playActiveTweens();
    void pauseActiveTweens();

    // Moves one side of any image's window evenly, and leaves the others alone. Ends with the image.
    static engine::Tween Scroll(const engine::Ref<engine::RawImage> &image, float engine::Rect::*side, float to,
                                float duration);

private:
    void play(engine::Tween &last, float engine::Rect::*side, float to, float duration) const;

    engine::Ref<engine::RawImage> _image;
    float _scaleX = 1;
    float _scaleY = 1;

    engine::Tween _tweenX;
    engine::Tween _tweenY;
};
