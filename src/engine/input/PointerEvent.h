#pragma once

#include "engine/object/Ref.h"

#include <glm/vec2.hpp>

namespace engine {

class SceneObject;

// One finger, or the mouse, and what it does at this moment. Positions are pixels from the lower left corner.
struct PointerEvent {
    int pointer = 0; // finger id; a mouse is finger 0
    glm::vec2 position{0};
    glm::vec2 movement{0}; // since the event before; a drag begins with the way beyond its threshold
    glm::vec2 pressPosition{0};
    glm::vec2 wheel{0};
    bool dragged = false;     // a drag has taken place since the press
    int clicks = 1;           // presses in quick succession; a handler of the press that sets 0 calls the click off
    Ref<SceneObject> hit;     // the topmost element under the pointer
    Ref<SceneObject> pressed; // what took the press
    Ref<SceneObject> drags;   // what is being dragged
};

// What a component can do with pointers. An event goes to the topmost element that takes taps, then to the nearest
// object at or above it with a handler of that kind.
struct IPointerEnter {
    virtual void pointerEnter(PointerEvent &event) = 0;
};
struct IPointerExit {
    virtual void pointerExit(PointerEvent &event) = 0;
};
struct IPointerDown {
    virtual void pointerDown(PointerEvent &event) = 0;
};
struct IPointerUp {
    virtual void pointerUp(PointerEvent &event) = 0;
};
// Pressed and released on the same handler. At a release the order is: up, click, end of drag.
struct IPointerClick {
    virtual void pointerClick(PointerEvent &event) = 0;
    // A button belongs to the first finger on it: it hears nothing of others meanwhile. What two thumbs may tap at
    // once, such as a card, says no.
    virtual bool belongsToOneFinger() const { return true; }
};
// The press that may become a drag: inertia stops here.
struct IPotentialDrag {
    virtual void potentialDrag(PointerEvent &event) = 0;
};
struct IBeginDrag {
    virtual void beginDrag(PointerEvent &event) = 0;
};
struct IDrag {
    virtual void drag(PointerEvent &event) = 0;
};
struct IEndDrag {
    virtual void endDrag(PointerEvent &event) = 0;
};
struct IDrop {
    virtual void drop(PointerEvent &event) = 0;
};
struct IScroll {
    virtual void scroll(PointerEvent &event) = 0;
};

} // namespace engine
