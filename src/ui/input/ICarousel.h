#pragma once

#include "engine/object/Ref.h"

namespace engine {
class SceneObject;
}

// A screen whose pages `DragPanels` turns, such as the dialog of the events.
class ICarousel {
public:
    enum class SwipeDirection { Left, Right }; // the way that the finger went

    virtual engine::Ref<engine::SceneObject> panelInFront() const = 0; // null when there is none
    virtual void dragTap(SwipeDirection swipe) = 0;

protected:
    ~ICarousel() = default;
};
