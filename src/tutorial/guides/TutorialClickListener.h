#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/object/Component.h"

namespace Vostrand::Tutorial {

// Tells a guide of a click on its object, which acts on it as usual.
class TutorialClickListener : public engine::Component, public engine::IPointerClick {
    REGISTERED;

public:
    void pointerClick(engine::PointerEvent &event) override;

    std::function<void()> callback;
};

} // namespace Vostrand::Tutorial
