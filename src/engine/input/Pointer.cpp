#include "engine/input/Pointer.h"

#include "engine/base/Time.h"
#include "engine/device/Screen.h"
#include "engine/input/HitTest.h"
#include "engine/input/Input.h"

#include <algorithm>
#include <glm/geometric.hpp>

namespace engine {

namespace {

constexpr float doubleClickSeconds = 0.3f;
constexpr float surpriseSeconds = 0.4f; // for which a tap may still be meant for what has gone
constexpr float hasteSeconds = 1.5f;    // between two taps without a new look

// Ten pixels on a screen of 100 dots per inch: a finger never rests quite still.
float dragThreshold() {
    const float dots = Screen::dotsPerInch();
    return 10 * (dots > 0 ? dots : 100) / 100;
}

// The nearest object at or above the element with a handler of one of these kinds.
template <class... Handlers> Ref<SceneObject> nearest(const Ref<SceneObject> &element) {
    for (SceneObject *object = element.get(); object; object = object->rawParent())
        for (Component *component : object->rawComponents())
            if (component->isActive() && (castComponent<Handlers>(*component) || ...))
                return object;
    return nullptr;
}

bool takesClicks(const Ref<SceneObject> &object) {
    return object && nearest<IPointerClick>(object) == object && !HitTest::letsTapsThrough(*object);
}

// Even behind others. A list that fills its cells anew may have put another one of their kind there.
bool liesAt(const Ref<SceneObject> &object, glm::vec2 point) {
    return object && std::ranges::any_of(HitTest::all(point), [&](const Ref<SceneObject> &hit) {
               const Ref<SceneObject> clicked = nearest<IPointerClick>(hit);
               return clicked && clicked->name() == object->name();
           });
}

bool belongsToOneFinger(const SceneObject &object) {
    return std::ranges::any_of(object.rawComponents(), [](Component *component) {
        const auto *clicks = component->isActive() ? castComponent<IPointerClick>(*component) : nullptr;
        return clicks && clicks->belongsToOneFinger();
    });
}

template <class Handler>
void send(const Ref<SceneObject> &object, void (Handler::*handler)(PointerEvent &), PointerEvent &event) {
    if (object)
        Input::send(*object, handler, event);
}

} // namespace

void Pointer::lookAgain() {
    followLastTap();
    _event.hit = _isDown || _hovers ? HitTest::topmost(_event.position) : nullptr;
    const Ref<SceneObject> entered = nearest<IPointerEnter, IPointerExit>(_event.hit);
    if (entered == _entered)
        return;
    const Ref<SceneObject> left = std::exchange(_entered, entered);
    send(left, &IPointerExit::pointerExit, _event);
    send(entered, &IPointerEnter::pointerEnter, _event);
}

void Pointer::place(glm::vec2 position) {
    _event.movement = position - _event.position;
    _event.position = position;
    lookAgain();
}

void Pointer::move(glm::vec2 position) {
    _hovers |= !_isDown;
    place(position);
    if (!_isDown)
        return;
    if (!_isDragging) {
        const glm::vec2 way = position - _event.pressPosition;
        const float length = glm::length(way);
        if (length < dragThreshold())
            return;
        _lastTap.reset(); // a swipe is none, though a list or a page may take away what lay below the finger
        if (!_event.drags)
            return;
        _event.movement = way * (1 - dragThreshold() / length);
        beginDrag();
    }
    send(_event.drags, &IDrag::drag, _event);
}

// Whoever was pressed and isn't what is dragged loses the press: a button in a list that begins to scroll.
void Pointer::beginDrag() {
    _isDragging = true;
    _event.dragged = true;
    if (_clicks != _event.drags)
        _clicks = nullptr;
    if (_event.pressed != _event.drags)
        send(std::exchange(_event.pressed, nullptr), &IPointerUp::pointerUp, _event);
    send(_event.drags, &IBeginDrag::beginDrag, _event);
}

void Pointer::press(glm::vec2 position, const std::vector<Ref<SceneObject>> &heldByOthers) {
    if (_isDown)
        cancel();
    _isDown = true;
    place(position);
    _event.pressPosition = position;
    _event.movement = {};
    _event.dragged = false;
    countClicks();

    Ref<SceneObject> down = nearest<IPointerDown>(_event.hit);
    if (_clicks && belongsToOneFinger(*_clicks) &&
        (isMeantForWhatHasGone() || std::ranges::count(heldByOthers, _clicks) > 0))
        down = _clicks = nullptr;
    if (_clicks)
        rememberTap();
    const Ref<SceneObject> mayDrag = nearest<IPotentialDrag>(_event.hit);
    _event.pressed = down ? down : _clicks;
    _event.drags = nearest<IDrag>(_event.hit);
    send(down, &IPointerDown::pointerDown, _event);
    send(mayDrag, &IPotentialDrag::potentialDrag, _event);
}

void Pointer::rememberTap() {
    _lastTap = Tap{_clicks, _event.position, Time::unscaled()};
}

void Pointer::followLastTap() {
    const double now = Time::unscaled();
    if (_lastTap && now - _lastTap->time > hasteSeconds)
        _lastTap.reset();
    if (!_lastTap)
        return;
    Tap &tap = *_lastTap;
    const bool wasThere = std::exchange(tap.isThere, liesAt(tap.aim, tap.position));
    const bool tookTaps = std::exchange(tap.takesTaps, takesClicks(tap.aim));
    if ((wasThere && !tap.isThere) || (tookTaps && !tap.takesTaps))
        tap.left = now;
}

// Who taps twice on what closes a dialog doesn't mean the button that lies behind it, even if the dialog takes a second
// to leave.
bool Pointer::isMeantForWhatHasGone() const {
    return _lastTap && _clicks != _lastTap->aim && !_lastTap->isThere &&
           Time::unscaled() - _lastTap->left < surpriseSeconds &&
           glm::length(_event.position - _lastTap->position) < dragThreshold();
}

void Pointer::countClicks() {
    const Ref<SceneObject> clicks = nearest<IPointerClick>(_event.hit);
    const bool again = clicks && clicks == _clicks && Time::unscaled() - _clickTime < doubleClickSeconds;
    _event.clicks = again ? _event.clicks + 1 : 1;
    _clicks = clicks;
}

void Pointer::release(glm::vec2 position) {
    if (!_isDown)
        return;
    if (position != _event.position)
        move(position);
    else
        place(position);
    endPress(true);
}

void Pointer::cancel() {
    if (_isDown)
        endPress(false);
}

void Pointer::endPress(bool clicks) {
    const Ref<SceneObject> clicked = nearest<IPointerClick>(_event.hit);
    const Ref<SceneObject> receiver = nearest<IDrop>(_event.hit);
    send(_event.pressed, &IPointerUp::pointerUp, _event);
    if (clicks && _event.clicks > 0 && clicked && clicked == _clicks) {
        _clickTime = Time::unscaled();
        rememberTap();
        send(clicked, &IPointerClick::pointerClick, _event);
    } else {
        _clicks = nullptr;
    }
    if (_isDragging) {
        if (clicks)
            send(receiver, &IDrop::drop, _event);
        send(_event.drags, &IEndDrag::endDrag, _event);
    }
    _isDown = false;
    _isDragging = false;
    _event.pressed = nullptr;
    _event.drags = nullptr;
    lookAgain();
}

void Pointer::turnWheel(glm::vec2 amount) {
    _hovers = true;
    place(_event.position);
    _event.wheel = amount;
    send(nearest<IScroll>(_event.hit), &IScroll::scroll, _event);
    _event.wheel = {};
}

} // namespace engine
