#pragma once

#include "engine/draw/Image.h"

#include <glm/vec2.hpp>

// Lets the image of its object twinkle: it spins, fades in, rises and fades out, each time a little way off, and now
// and then returns to where it began. Each sparkle draws its own pace from the authored ranges. The template
// "effects/sparkle" is one.
class AnimatedSparkle : public engine::Component {
    REGISTERED;

public:
    void started() override;

private:
    void place();
    void twinkle();

    float floatHeightMin = 3, floatHeightMax = 10; // units that it rises
    float fadeTimeMin = 3, fadeTimeMax = 10;       // seconds
    float showTimeMin = 3, showTimeMax = 10;
    float rotationMin = 0, rotationMax = 100; // degrees a second
    float startDelayMin = 3, startDelayMax = 10;
    float delayMin = 3, delayMax = 10; // before each twinkle

    float _floatHeight = 10;
    float _fadeTime = 0.5f;
    float _showTime = 0.25f;
    float _rotationSpeed = 10;
    engine::Ref<engine::Image> _image;
    glm::vec2 _origin{0};
    int _counter = 0; // places since the origin
};
