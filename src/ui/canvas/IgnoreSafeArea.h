#pragma once

#include "engine/object/Component.h"

#include <glm/vec2.hpp>

// Lets an element that fills its layer, such as a shade or a backdrop, reach past the safe area to the screen's edges.
// Does nothing outside a layer with margins.
class IgnoreSafeArea : public engine::Component {
    REGISTERED;

public:
    void fixPadding();
    bool fixedSettings() const { return _fixedSettings; }

    engine::Event<> afterFix;

    void started() override;

private:
    bool _setWithDimensions = false; // centred and as large as the screen, whatever its anchors were
    bool _anchored = false;          // an element on the upper or lower edge moves down by that edge's margin
    bool _fixedSettings = false;
    glm::vec2 _shift{0}; // from the middle of the safe area to that of the screen
};
