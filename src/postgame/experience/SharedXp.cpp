/*
 * Flies an icon to its goal in timed steps: an optional delay, the flight, the arrival, and
 * perhaps a landing before the final callback. An icon can be sent off again at any time, so each
 * step is scheduled through `later()` with the number of its flight and lapses when `_flight` has
 * moved on. Callbacks are taken out of their fields before they run, since they may start a new
 * flight or destroy the icon.
 */
#include "postgame/experience/SharedXp.h"

#include "core/creation/Creation.h"
#include "data/tables/AnimationLength.h"
#include "engine/draw/Image.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/motion/clips/AnimationController.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "ui/animation/ABAnimation.h"

using namespace engine;

static constexpr float secondsOfSpin = 1;
static constexpr float secondsOfLanding = 0.7f;

struct SharedXp::StateNone : MonoState {};
struct SharedXp::StateXP : MonoState {};
struct SharedXp::StateDoubleXP : MonoState {};

REGISTER(SharedXp, MonoStateMachine) {
    field("_doubleXpAnimator", &SharedXp::_doubleXpAnimator).required();
    field("_xp", &SharedXp::_xp).required();
    state<StateNone>("StateNone");
    state<StateXP>("StateXP");
    state<StateDoubleXP>("StateDoubleXP");
}

Ref<SharedXp> SharedXp::Make(glm::vec3 initialPosition, const ScreenPosition &finalPosition, bool doublexp, float delay,
                             Callback callback, PostXPAnimation postAnim, CanvasManager::Layer layer, float sizeDelta) {
    const auto icon = Helpers::create("shared/sharedXp", {}, CanvasManager::GetLayer(layer))->component<SharedXp>();
    icon->_doublexp = doublexp;
    icon->setMoveAnimation(initialPosition, finalPosition, delay, postAnim, std::move(callback), nullptr, sizeDelta);
    return icon;
}

void SharedXp::setMoveAnimation(glm::vec3 startPos, const ScreenPosition &toPos, float delay, PostXPAnimation post,
                                Callback callback, Callback moveCompletedCallback, float sizeDelta) {
    // An earlier arrival with `Animate` has switched it off.
    _xp->setEnabled(true);
    _post = post;
    _callback = std::move(callback);
    _moveCompletedCallback = std::move(moveCompletedCallback);
    // Must come before any call of `later()`, which notes the number that is current at that time.
    ++_flight;
    toState<StateNone>();
    motion::kill(&object()); // of a flight that is still under way, which has left it turned
    // Adds what is missing to an upright end. An icon left at 30 degrees turns by 330; one at 270
    // counts as -90 and turns by 450, which makes 720.
    spin(this, 360 - std::remainder(object().transform().angle(), 360.0f), secondsOfSpin);
    if (delay > 0)
        later(delay, [=, this] { fly(startPos, toPos, sizeDelta); });
    else
        fly(startPos, toPos, sizeDelta);
}

void SharedXp::triggerAnimation(Callback callback) {
    _callback = std::move(callback);
    // Cancels the steps of an earlier flight. Its pending `done()` would otherwise run the new
    // callback before this landing is over.
    ++_flight;
    rotate(this, glm::vec3(0), 0.2f); // a flight that was cut short leaves it turned
    fireDoubleAnimation();
}

void SharedXp::fly(glm::vec3 from, const ScreenPosition &to, float size) {
    if (_doublexp)
        toState<StateDoubleXP>();
    else
        toState<StateXP>();
    const float seconds = Helpers::animationLength("xp_move_time");
    object().transform().setWorldPosition(from);
    resize(this, glm::vec2(size), seconds);
    ABAnimation::Fly(this, to, seconds);
    // The arrival is timed with the same length as the flight rather than reported by it, so the
    // two must share `seconds`.
    later(seconds, [this] { runCallback(); });
}

void SharedXp::runCallback() {
    const Ref self(this);
    const int flight = _flight;
    if (const Callback moved = std::exchange(_moveCompletedCallback, nullptr))
        moved();
    // The callback may have destroyed the icon or sent it off again. If it raised `_flight` from 1
    // to 2, `_post` already belongs to flight 2 and mustn't be acted on now.
    if (!self || flight != _flight)
        return;
    switch (_post) {
    case PostXPAnimation::Destroy:
        // There is no landing here, so the callback runs right away; it may destroy the icon
        // itself, hence the second test.
        done();
        if (self)
            object().destroy();
        break;
    case PostXPAnimation::Animate:
        // Hides the plain icon, then lands just as `AnimateRemain` does, which leaves it visible.
        _xp->setEnabled(false);
        [[fallthrough]];
    case PostXPAnimation::AnimateRemain:
        fireDoubleAnimation();
        break;
    case PostXPAnimation::Remain:
        break;
    }
}

void SharedXp::fireDoubleAnimation() {
    _doubleXpAnimator->setTrigger("land");
    later(secondsOfLanding, [this] { done(); });
}

void SharedXp::done() {
    // Emptied before the call, so that a callback set by the one that runs now is kept for its own
    // flight.
    if (const Callback callback = std::exchange(_callback, nullptr))
        callback();
}

void SharedXp::later(float seconds, Callback step) {
    // The number is copied now and compared when the time is up. A step of flight 1 that comes due
    // during flight 2 does nothing.
    after(seconds, this, [this, flight = _flight, step = std::move(step)] {
        if (flight == _flight)
            step();
    });
}
