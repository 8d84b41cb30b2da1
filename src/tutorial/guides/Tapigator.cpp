/*
 * Goes through the taps one by one: `doNext` looks for a target, `pointAt` lights it up, and
 * `tapped` ends that and calls `doNext` again until `finish` plays the callback. A hit on the
 * block, the listener on the target, the timer and a target out of reach all lead to `tapped`.
 * `_dim` exists only while a tap is awaited and so guards against a second signal. The running
 * guide and an arrow left for the next one are shared between all guides.
 */
#include "tutorial/guides/Tapigator.h"

#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/device/Screen.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "tutorial/guides/Spotlight.h"
#include "tutorial/guides/TutorialArrow.h"
#include "tutorial/guides/TutorialClickListener.h"

#include <algorithm>

using namespace engine;

namespace Vostrand::Tutorial {

namespace {

constexpr double longestOutOfReach = 2; // seconds; a target may still be sliding in

struct Process {
    Ref<Tapigator> running;
    Ref<TutorialArrow> retained;
};
Static<Process> process;

glm::vec2 startPoint(Tapigator::StartPosition position) {
    // The positions count row by row from the bottom left. `MiddleRight` is 5, so column 2 and row
    // 1: on a screen of 1000 by 600 that gives 1000 and 300.
    const int cell = position == Tapigator::StartPosition::OnTarget ? 0 : int(position);
    return {Screen::size().x * (cell % 3) / 2, Screen::size().y * (cell / 3) / 2};
}

// The middle of the target decides, so one that is half visible may count as out of reach.
bool isWithinReach(const SceneObject &target) {
    const Transform &place = target.transform();
    const Rect screen{0, 0, float(Screen::size().x), float(Screen::size().y)};
    return target.isActive() && screen.contains(place.toWorld({place.rect().centre(), 0}));
}

} // namespace

REGISTER(Tapigator::TapigatorStep, TutorialTarget) {
    field("offset", &TapigatorStep::offset);
    field("imageFlash", &TapigatorStep::imageFlash);
    field("behaviour", &TapigatorStep::behaviour);
    field("sendMessages", &TapigatorStep::sendMessages);
    field("dimBackground", &TapigatorStep::dimBackground);
    field("autoTap", &TapigatorStep::autoTap);
    field("autoTapTime", &TapigatorStep::autoTapTime);
}

REGISTER(Tapigator, GuidingStep) {
    field("arrowTemplate", &Tapigator::_arrowTemplate);
    field("startPosition", &Tapigator::_startPosition);
    field("steps", &Tapigator::_steps);
    field("clearingMode", &Tapigator::_clearingMode);
}

bool Tapigator::Tapigating() {
    return bool(process->running);
}

void Tapigator::check(const Complain &complain) const {
    const auto steps = object().components<Tapigator>(); // one may leave its arrow to the next
    if (std::ranges::none_of(steps, [](const auto &step) { return step->_arrowTemplate.exists(); }))
        complain("arrowTemplate", "arrowTemplate must be set");
    for (const TapigatorStep &step : _steps)
        step.check("steps", complain);
}

// If there is no arrow to be had, the step ends at once, so the tutorial doesn't stall.
void Tapigator::play(Callback callback, int step) {
    TutorialStep::play(std::move(callback), step);
    if (setup())
        doNext();
    else
        playCallback();
}

bool Tapigator::setup() {
    // Taking the arrow empties the slot, so this guide now owns it. It goes on from where it last
    // was, and the start position matters only for a new arrow.
    _arrow = std::exchange(process->retained, nullptr);
    if (!_arrow && !_arrowTemplate) {
        reportMissingTemplate("Tapigator");
        return false;
    }
    if (!_arrow) {
        const Object made = _arrowTemplate->make(CanvasManager::GetLayer(CanvasManager::Layer::TopMost));
        made->transform().setWorldPosition({startPoint(_startPosition), 0});
        _arrow = made->add<TutorialArrow>();
    }
    process->running = this;
    putUpBlock();
    // The game may move what is tapped, and must find it where it belongs.
    listen(_block->OnBeforeHit, [this] {
        if (_dim)
            _dim->putBack();
    });
    listen(_block->OnBlockHit, [this] { tapped(); });
    return true;
}

void Tapigator::doNext() {
    // An optional step has turned the block off, so it must come back before the next one.
    _block->object().setActive(true);
    if (_currentStep >= _steps.size())
        return finish();
    const TapigatorStep &step = _steps[_currentStep++];
    // The count has already moved on, so a missing target leads to the next step. The callback
    // keeps a reference into `_steps`, which mustn't change before the answer comes.
    lookFor(step, [this, &step](const Object &target) { target ? pointAt(target, step) : doNext(); });
}

void Tapigator::pointAt(const Object &target, const TapigatorStep &step) {
    _target = target;
    _outOfReach = 0;
    // An optional target is tapped directly, so the block steps aside and a listener on the target
    // reports the tap.
    if (step.behaviour == Behaviour::Optional) {
        _block->object().setActive(false);
        _tapClickListener = target->add<TutorialClickListener>();
        _tapClickListener->callback = [this] { tapped(); };
    } else {
        _block->allowDown = step.sendMessages;
        _block->setTarget(target);
    }
    if (step.autoTap)
        _autoTap = after(step.autoTapTime, this, [this] { tapped(); });
    _dim = Spotlight::Make(target, CanvasManager::Layer::TopMost);
    if (step.imageFlash)
        _dim->pulse();
    // The lift is put off, and `endTap` cancels it, so a step that ends before then doesn't lift
    // its target onto a dim that is already leaving.
    _lift = after(0, _dim.get(), [dim = _dim, darkens = step.dimBackground] {
        dim->lift();
        if (darkens)
            dim->darken();
    });
    if (_arrow) {
        _arrow->setTarget(target);
        _arrow->setOffsetPosition(step.offset);
        // The new dim is on the layer `TopMost` too, and would cover an arrow made earlier.
        _arrow->object().toFront();
    }
}

void Tapigator::update() {
    if (!_dim)
        return;
    // Any frame within reach starts the count anew: 1.5 seconds away, a moment back and another
    // 1.5 away don't end the step. A destroyed target ends it without waiting.
    _outOfReach = _target && isWithinReach(*_target) ? 0 : _outOfReach + Time::frame();
    if (!_target || _outOfReach > longestOutOfReach)
        tapped();
}

void Tapigator::tapped() {
    if (!_dim)
        return;
    endTap(true);
    doNext();
}

// Also called by `cleanUp`, when there may be no block, arrow or dim yet, hence the checks.
// Without its target the block lets nothing through until the next step sets one.
void Tapigator::endTap(bool fades) {
    _lift.cancel();
    _autoTap.cancel();
    if (_tapClickListener)
        SceneObject::remove(_tapClickListener);
    if (_block)
        _block->setTarget(nullptr);
    if (_arrow)
        _arrow->setTarget(nullptr);
    if (const auto dim = std::exchange(_dim, nullptr))
        dim->clear(fades);
}

// The callback comes last because it may start another guide, which takes the retained arrow and
// enters itself as running. Resetting `running` after that would wipe out its entry.
void Tapigator::finish() {
    if (_clearingMode == ClearingMode::Retain)
        process->retained = _arrow;
    else if (_arrow)
        _arrow->object().destroy();
    process->running = nullptr;
    takeDownBlock();
    playCallback();
}

void Tapigator::cleanUp() {
    GuidingStep::cleanUp();
    endTap(false);
    process->running = nullptr;
    tutorialEnded();
}

// `finish` leaves `_arrow` set even when it retains the arrow, so one that no later guide has used
// up is still destroyed here.
void Tapigator::tutorialEnded() {
    if (_arrow)
        _arrow->object().destroy();
}

} // namespace Vostrand::Tutorial
