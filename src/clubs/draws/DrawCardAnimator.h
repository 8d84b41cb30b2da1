#pragma once

#include "engine/object/Component.h"

namespace engine {
class AuthoredTween;
}

// Keeps the top card of the club's deck moving for as long as the player has club cards to draw.
class DrawCardAnimator : public engine::Component {
    REGISTERED;

public:
    void created() override;

private:
    void updatePlaying();

    engine::Ref<engine::AuthoredTween> _animation; // without `autoPlay`
};
