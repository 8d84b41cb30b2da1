#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/object/Component.h"

// For what keeps taps off a list for a moment without being part of it: the list behind can be dragged meanwhile.
class DragThrough : public engine::Component, public engine::IPotentialDrag {
    REGISTERED;

public:
    void potentialDrag(engine::PointerEvent &event) override;
};
