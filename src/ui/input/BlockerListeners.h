#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/object/Component.h"

// On a blocker's template: tells its parts when the dialog closes, so that they can leave with it.
class BlockerListeners : public engine::Component {
    REGISTERED;

public:
    void animateOut() { onAnimateOut.raise(); }

    engine::BoundEvent<> onAnimateOut;
};
