#pragma once

#include "engine/object/Component.h"

// A number that counts to its new value.
// Stand-in: only what receivers call; it shows nothing.
class PolishingTextTween : public engine::Component {
    REGISTERED;

public:
    enum class AnimationMode { Default, Never, Always };

    void setValue(double /*d*/, AnimationMode = AnimationMode::Default, const std::function<void()> &callback = {}) {
        if (callback)
            callback();
    }
};
