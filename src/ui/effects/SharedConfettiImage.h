#pragma once

#include "engine/draw/Image.h"

// One piece of a `SharedConfetti`.
class SharedConfettiImage : public engine::Component {
    REGISTERED;

public:
    // Invisible for as long as there is no such picture.
    static engine::Ref<SharedConfettiImage> Make(const std::string &imageSource);

private:
    engine::Ref<engine::Image> _confettiImage;
};
