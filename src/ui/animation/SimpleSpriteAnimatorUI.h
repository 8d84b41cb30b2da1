#pragma once

#include "engine/draw/Image.h"
#include "ui/animation/Beat.h"

// Shows its pictures one after another in the image of its object, round and round, for as long as it is enabled.
class SimpleSpriteAnimatorUI : public engine::Component {
    REGISTERED;

public:
    // Goes on with the picture after the one at which it stopped.
    void startAnimation();
    void stopAnimation() { _running = false; }

    void created() override;
    void enabled() override { startAnimation(); }
    void update() override;
    void disabled() override { stopAnimation(); }

protected:
    float _time = 1; // seconds a picture

private:
    void showNext();

    std::vector<engine::Ref<engine::Sprite>> _sprites;

    engine::Ref<engine::Image> _image;
    std::size_t _spriteIndex = 0; // the next one
    bool _running = false;
    Beat _beat;
};
