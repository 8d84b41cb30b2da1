#pragma once

#include "engine/object/Component.h"

#include <glm/vec2.hpp>

// A rocket that rises from below the screen to where its object was placed, bursts there and removes itself. The burst
// is its animation controller's, which gets the integer "colour" and the trigger "firework":
//
//     <use template="effects/firework" x="-400" y="200" delay="0.5" offset="-150" colour="Blue"/>
class FireworkAnimation : public engine::Component {
    REGISTERED;

public:
    enum class FireworkColour { Orange, Blue, Green };

    // It does so by itself, `_delay` after its start.
    void fireFirework(float delay);
    // Up to a second earlier or later; before its start.
    void randomizeOffset();

    void started() override;

private:
    void launch();
    void burst();

    float _delay = 0;
    float _xOffset = 0; // of where it sets off
    FireworkColour _colour = FireworkColour::Orange;

    glm::vec2 _landingPos{0};
};
