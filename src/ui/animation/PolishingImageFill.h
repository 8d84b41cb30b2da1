#pragma once

#include "engine/draw/Image.h"

// Moves the fill of a bar's image to the values that it is given.
class PolishingImageFill : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;
    enum class AnimMode { Tween, TweenSkipFirst }; // the second shows its first value at once

    // From 0 to 1. An earlier fill that still runs isn't stopped, and calls back at its own time.
    void setValue(float value, Callback callback = {});
    // Empty at once.
    void resetFill(const Callback &callback = {});

private:
    void showAtOnce(float value, const Callback &callback) const;
    void fillTo(float value) { setValue(value); }

    engine::Ref<engine::Image> _image;
    float _duration = 0.5f;
    AnimMode _animMode = AnimMode::Tween;

    bool _started = false;
};
