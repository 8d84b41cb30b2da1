#pragma once

#include "engine/input/PointerEvent.h"
#include "engine/object/BoundEvent.h"
#include "engine/object/Component.h"

#include <algorithm>
#include <deque>

namespace engine {

// A window on something larger that a finger moves: lists, long texts. The content follows the finger, glides on when
// it is let go, and swings back when it went beyond an end. Children that take drags themselves hand them on by calling
// `beginDrag`, `drag` and `endDrag`.
class ScrollView : public Component,
                   public IPotentialDrag,
                   public IBeginDrag,
                   public IDrag,
                   public IEndDrag,
                   public IScroll {
    REGISTERED;

public:
    bool horizontal() const { return _horizontal; }
    void setHorizontal(bool horizontal) { _horizontal = horizontal; }
    bool vertical() const { return _vertical; }
    void setVertical(bool vertical) { _vertical = vertical; }
    bool inertia() const { return _inertia; }
    void setInertia(bool inertia);                               // off also ends the present glide
    float wheelSensitivity() const { return _wheelSensitivity; } // units a line
    void setWheelSensitivity(float units) { _wheelSensitivity = units; }

    const Ref<SceneObject> &content() const { return _content; }
    void setContent(const Ref<SceneObject> &content) { _content = content; }
    // The rectangle that clips: the view's own object, unless another one is given.
    Ref<SceneObject> viewport() const;

    // How far it is scrolled: 0 shows the left and lower end, 1 the right and upper one.
    glm::vec2 position() const;
    void setPosition(glm::vec2 position);
    // Along one axis, by a part of the whole content.
    void scrollBy(int axis, float part);
    // For content that has grown by that height above what is seen, which then stays where it is; so does a finger's
    // hold on it. What the content lacks below the window is empty room, until the player has scrolled it out of sight,
    // or has had it in view for some seconds without touching anything.
    void keepPlace(float growth);
    void stop(); // ends the glide

    // The nearest one above an object, for those who hand on their drags.
    static Ref<ScrollView> around(const SceneObject &object);
    // Whether a finger drags that one now, by whatever it touched: buttons in it aren't clicked then.
    static bool isDraggedAround(const SceneObject &object);

    // The content has moved, or its or the window's size has changed; raised once a frame.
    BoundEvent<> change;
    // The player takes the content in hand, with a finger, the wheel or the bar: whatever moves it should let go.
    Event<> taken;

    void created() override;
    void lateUpdate() override;
    void disabled() override;
    void applicationFocused(bool focused) override;
    void potentialDrag(PointerEvent &event) override;
    void beginDrag(PointerEvent &event) override;
    void drag(PointerEvent &event) override;
    void endDrag(PointerEvent &event) override;
    void scroll(PointerEvent &event) override;

private:
    // One direction, in units of the viewport.
    struct Axis {
        float window;   // how much is seen
        float scrolled; // from the lower end; outside 0 to `hidden` the content went beyond an end
        float hidden;   // how much there is beyond the window
        float beyond() const { return scrolled - std::clamp(scrolled, 0.0f, hidden); }
    };
    struct Finger {
        int pointer;
        Ref<ScrollView> other; // the view around this one that the drag is for, or none
    };
    struct Step {
        double time;
        glm::vec2 way;
    };

    bool scrolls(int axis) const { return axis == 0 ? _horizontal : _vertical; }
    Axis measure(int axis) const;
    std::pair<float, float> extent(int axis) const; // the content's ends, in units of the viewport
    float lacksBelow() const;                       // how much of the window lies below the content
    // The view that a movement is for: this one, or one around it that can follow where this one can't.
    Ref<ScrollView> viewFor(glm::vec2 way);
    Finger *finger(int pointer);
    int ownFingers() const;
    void forgetLiftedFingers();
    glm::vec2 toUnits(glm::vec2 pixels) const;
    void settleIfBeyond(); // no clicks until what is far beyond an end is back, and has been seen there
    void shift(glm::vec2 way);
    void pull(glm::vec2 way);
    void glide(float seconds);
    glm::vec2 releaseSpeed() const;
    void showBar(const Ref<SceneObject> &bar, int axis);

    bool _horizontal = false;
    bool _vertical = true;
    bool _inertia = true;
    float _wheelSensitivity = 25;
    Ref<SceneObject> _content;
    Ref<SceneObject> _viewport;
    Ref<SceneObject> _horizontalBar;
    Ref<SceneObject> _verticalBar;

    std::vector<Finger> _fingers;
    std::deque<Step> _steps; // of the last moments of a drag
    glm::vec2 _speed{0};     // of the content, in units a second
    double _settles = 0;     // no clicks until then, as long as no drag begins
    glm::vec2 _place{0};     // where this view left the content
    float _roomBelow = 0;    // below the content, as if it belonged to it
    float _watched = 0;      // for so many seconds there has been such room, in view and untouched
    bool _isAway = false;    // the player has turned to another window
    glm::vec4 _told{0};      // what `change` was last raised for
};

} // namespace engine
