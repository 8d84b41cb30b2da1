#pragma once

#include "core/states/MonoStateMachine.h"
#include "ui/input/RayCast.h"

// For a screen that needs more than taps on buttons: follows one finger, or the mouse, from frame to frame, and
// measures pinches and the wheel. A class that derives from it reads `_currentTouch` in `onFrame`, after its base's.
class BaseTouchManager : public MonoStateMachine {
    REGISTERED;

public:
    enum class TouchType { Tap, Drag };

    // One finger from its press on. Lengths are pixels, with y up.
    class Touch {
    public:
        explicit Touch(glm::vec2 point) : _touchOrigin(point), _touchPosition(point), _touchPositionPrev(point) {}
        void UpdateTouch(float seconds, glm::vec2 point);

        TouchType touchType() const { return _touchType; } // a drag for good, once it has left its origin
        glm::vec2 origin() const { return _touchOrigin; }
        glm::vec2 position() const { return _touchPosition; }
        glm::vec2 previousPosition() const { return _touchPositionPrev; }
        glm::vec2 delta() const { return _touchPosition - _touchOrigin; }
        glm::vec2 updateDelta() const { return _touchPosition - _touchPositionPrev; }
        glm::vec2 updateDeltaInches() const;
        float distance() const { return _distance; } // along its path
        float duration() const { return _touchTime; }
        float movementSpeed() const { return _touchTime > 0 ? _distance / _touchTime : 0; }

    private:
        float _touchTime = 0;
        glm::vec2 _touchOrigin;
        glm::vec2 _touchPosition;
        glm::vec2 _touchPositionPrev;
        TouchType _touchType = TouchType::Tap;
        float _distance = 0;
    };

    void service(); // reads this frame's input
    const std::shared_ptr<Touch> &currentTouch() const { return _currentTouch; }
    const std::shared_ptr<Touch> &lastTouch() const { return _lastTouch; }
    float zoomSpeed() const { return _zoomSpeed; } // of this frame; positive while fingers spread
    glm::vec3 zoomLocation() const { return _zoomLocation; }

    static bool IsPointerOverElement();
    // Through a touch, by default the current one. Nothing is hit while a pointer is over the interface.
    RayCast::Hit raycast(const Touch *touch = nullptr, int layerMask = RayCast::everyLayer) const;
    RayCast::Hit raycast2D(const Touch *touch = nullptr, int layerMask = RayCast::everyLayer) const;
    std::vector<RayCast::Hit> raycastAll(const Touch *touch = nullptr) const;
    std::vector<RayCast::Hit> raycastAllZoomLocation() const;

protected:
    void onFrame() override;

    std::shared_ptr<Touch> _currentTouch; // it stands still during a pinch
    std::shared_ptr<Touch> _lastTouch;    // the one that ended last

private:
    void readFingers();
    void readMouse();
    void follow(glm::vec2 point);
    void lift();
    const Touch *aim(const Touch *touch) const;

    float _zoomSpeed = 0;
    glm::vec3 _zoomLocation{0}; // where the pinch began; zero without one
};
