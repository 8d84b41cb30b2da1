#pragma once

#include "engine/object/BoundEvent.h"
#include "engine/ui/Control.h"

namespace engine {

// Something to tap. Classes with a press of their own derive from it, override `pointerClick` and `submit`, and raise
// `click` when they see fit.
class Button : public Control, public IPointerClick {
    REGISTERED;

public:
    BoundEvent<> click;

    void pointerClick(PointerEvent &event) override;
    // Presses the button without a pointer.
    virtual void submit();
};

} // namespace engine
