#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/object/BoundEvent.h"
#include "engine/object/Component.h"

namespace engine {

// Hands presses, releases and taps on its object to whoever listens. Drags pass it by, so that the list around it
// scrolls.
class PointerRouter : public Component, public IPointerDown, public IPointerUp, public IPointerClick {
    REGISTERED;

public:
    BoundEvent<> down;
    BoundEvent<> up;
    BoundEvent<> click;

    // Takes all listeners away, the authored ones too.
    void clear();

    void pointerDown(PointerEvent &) override { down.raise(); }
    void pointerUp(PointerEvent &) override { up.raise(); }
    void pointerClick(PointerEvent &) override { click.raise(); }
};

} // namespace engine
