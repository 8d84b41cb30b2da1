/*
 * Drives the controllers once a frame: created puts each in a shared list, stepAll walks it, and
 * step moves on either the single clip or the present state's run. While a single clip exists the
 * states wait, with their run kept for afterwards. The parameters are a copy of those in the
 * states, so controllers that share states don't disturb one another.
 */
#include "engine/motion/clips/AnimationController.h"

#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

namespace engine {

REGISTER(AnimationController, Component) {
    property("states", &AnimationController::states, &AnimationController::setStates);
    property("speed", &AnimationController::speed, &AnimationController::setSpeed);
    method("setTrigger", &AnimationController::setTrigger);
    method("setInteger", &AnimationController::setInteger);
    method("setFlag", &AnimationController::setFlag);
    method("setSpeed", &AnimationController::setSpeed);
}

// In the order of creation.
static Static<std::vector<Ref<AnimationController>>> controllers;

void AnimationController::created() {
    controllers->push_back(this);
}

// Clips and their callbacks make objects, and so add to the list.
void AnimationController::stepAll() {
    std::erase_if(*controllers, [](const Ref<AnimationController> &controller) { return !controller; });
    const float seconds = Time::frame();
    // The index and size are read anew each time, since a step can make the list grow and move.
    // Controllers added on the way are reached in the same pass.
    for (std::size_t i = 0; i < controllers->size(); ++i)
        if (AnimationController *const controller = (*controllers)[i].get(); controller && controller->runs())
            guarded([&] { controller->step(seconds); });
}

// Only the clip that switched the object off goes on unseen. So whatever takes its place before its end switches the
// object on again: else that would stand still for ever.
bool AnimationController::runs() const {
    if (isActive())
        return true;
    const ClipRun &run = _single.exists() ? _single : _run;
    if (!run.keepsObjectOff() || !isEnabled())
        return false;
    // The object itself may be off here, but a hidden parent still halts the clip.
    const SceneObject *const parent = object().rawParent();
    return !parent || parent->isActive();
}

// --- Parameters ---

void AnimationController::setStates(const Ref<AnimationStates> &states) {
    // Must be asked before the run is emptied below. While a single clip plays, the object is left
    // as it is.
    const bool wasKeptOff = !_single.exists() && _run.keepsObjectOff();
    _states = states;
    _parameters = states ? states->parameters() : AnimationStates::Parameters();
    _state = 0;
    _run = ClipRun();
    _begun = false;
    if (wasKeptOff)
        object().setActive(true);
}

void AnimationController::setInteger(const std::string &name, int value) {
    if (const auto found = _parameters.find(name); found != _parameters.end())
        found->second.value = value;
}

int AnimationController::integer(const std::string &name) const {
    const auto found = _parameters.find(name);
    return found == _parameters.end() ? 0 : found->second.value;
}

// --- States ---

std::string_view AnimationController::state() const {
    return _states ? std::string_view(_states->states()[_state].name) : std::string_view();
}

// Before the first step there is no run, which isAtEnd takes for an end; _begun keeps that from
// counting.
bool AnimationController::hasPlayedToEnd() const {
    if (!_begun || !_states || !isAtEnd() || _single.exists())
        return false;
    return std::ranges::none_of(_states->states()[_state].ways, [this](const auto &way) { return isOpen(way); });
}

void AnimationController::enter(std::size_t state) {
    const bool wasKeptOff = _run.keepsObjectOff();
    _state = state;
    _run = ClipRun(object(), _states->states()[state].clip);
    if (wasKeptOff)
        object().setActive(true);
}

// Conditions are compared for equality, and without any the second half is true. A way that wants
// colour 2 stays shut at 3.
bool AnimationController::isOpen(const AnimationStates::Way &way) const {
    const auto holds = [this](const auto &condition) { return integer(condition.first) == condition.second; };
    return (!way.atEnd || isAtEnd()) && std::all_of(way.conditions.begin(), way.conditions.end(), holds);
}

bool AnimationController::goOn() {
    for (const AnimationStates::Way &way : _states->states()[_state].ways)
        if (isOpen(way)) {
            // Uses up just the triggers that this way asked for. Others stay set and can open a
            // way out of a later state.
            for (const auto &[name, wanted] : way.conditions)
                if (AnimationStates::Parameter &parameter = _parameters[name]; parameter.isTrigger)
                    parameter.value = 0;
            enter(way.to);
            return true;
        }
    return false;
}

void AnimationController::step(float seconds) {
    if (_single.exists())
        return stepSingle(seconds * _speed);
    if (!_states)
        return;
    // The first state is entered by the first step, not by setStates, so parameters set in between
    // already count for the ways out of it.
    if (!std::exchange(_begun, true))
        enter(0);
    // States without a clip are passed at once; a circle of them must not hold up the game.
    for (std::size_t passed = 0; passed < _states->states().size() && goOn();)
        ++passed;
    // Both speeds multiply: a frame of 0.02 seconds at controller speed 2 and state speed 1.5
    // moves the clip by 0.06.
    _run.step(seconds * _speed * _states->states()[_state].speed);
    // The states are checked again because the clip's calls may have replaced them. The next run
    // starts with a step of 0 in this same frame; time beyond the old clip's end is not carried
    // over.
    if (_states && _run.isDone() && goOn())
        _run.step(0);
}

// --- Single clips ---

void AnimationController::play(const Ref<Clip> &clip, Owner owner, std::function<void()> callback) {
    const bool wasKeptOff = (_single.exists() ? _single : _run).keepsObjectOff();
    _single = ClipRun(object(), clip);
    _owner = std::move(owner);
    _callback = std::move(callback);
    if (clip && wasKeptOff)
        object().setActive(true);
}

void AnimationController::stop() {
    play(nullptr);
}

void AnimationController::stepSingle(float seconds) {
    _single.step(seconds);
    if (!_single.isDone())
        return;
    // Owner and callback are taken out first, since stop overwrites both. Stopping before the call
    // lets the callback play another clip, which would otherwise be wiped out at once.
    const Owner owner = _owner;
    const auto callback = std::move(_callback);
    stop();
    if (callback && owner.exists()) {
        const auto held = owner.hold();
        callback();
    }
}

} // namespace engine
