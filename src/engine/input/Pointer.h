#pragma once

#include "engine/input/PointerEvent.h"

#include <optional>
#include <vector>

namespace engine {

// One finger, or the mouse, on its way over the screen: finds the elements that it meets and tells them. Belongs to
// the input.
class Pointer {
public:
    explicit Pointer(int finger) { _event.pointer = finger; }

    void move(glm::vec2 position);
    // What belongs to the first finger on it hears nothing of this press if another one holds it, or if something lay
    // in front of it that was tapped here and has only just gone.
    void press(glm::vec2 position, const std::vector<Ref<SceneObject>> &heldByOthers);
    void release(glm::vec2 position);
    // The press ends without a click: the system took the finger away.
    void cancel();
    void turnWheel(glm::vec2 amount);

    // What lies below the pointer may have moved, come or gone.
    void lookAgain();

    // None while a finger is off the screen.
    const Ref<SceneObject> &over() const { return _event.hit; }
    // What would be clicked if it were lifted there; none while it is up.
    Ref<SceneObject> held() const { return _isDown ? _clicks : nullptr; }
    glm::vec2 position() const { return _event.position; }

private:
    // Counts from the press: what was tapped may leave before the finger does.
    struct Tap {
        Ref<SceneObject> aim;
        glm::vec2 position;
        double time;
        bool isThere = true;   // the aim, if only behind others
        bool takesTaps = true; // the aim, wherever it is now
        double left = -1;      // when one of these ended
    };

    void place(glm::vec2 position);
    void beginDrag();
    void rememberTap();
    void followLastTap();
    bool isMeantForWhatHasGone() const;
    void countClicks();
    void endPress(bool clicks);

    PointerEvent _event;
    Ref<SceneObject> _entered;
    Ref<SceneObject> _clicks; // gets the click when the release meets it again
    double _clickTime = 0;
    std::optional<Tap> _lastTap;
    bool _isDown = false;
    bool _isDragging = false;
    bool _hovers = false; // it moved without a press, as only a mouse can
};

} // namespace engine
