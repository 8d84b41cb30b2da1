#pragma once

#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "ui/binding/ITieInReceiver.h"

// Moves an image's fill to a bound amount from 0 to 1, with a sound when it grows. The value is the amount, or a map
// with "_fill" and "_duration".
class ProgressFillReceiver : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    void process(const engine::Value &data) override;
    void onProgess(float progress); // without the sound

private:
    engine::Ref<engine::Image> image() const;
    void moveTo(float amount, float seconds);

    float _duration = 0;               // seconds; 0 is at once
    engine::Ref<engine::Image> _image; // unless set, the one on its object
    std::string _sound;
    engine::Tween _movement;
};
