/*
 * Walks through a list of targets and either raises them onto spotlights or puts them back, as the
 * clearing mode says. `play` puts up the block and enters `doNext`, which takes one step, lets
 * `lookFor` find its target, and is called again from there or from `retain`. Past the end the
 * block comes down and the callback is played, while the spotlights stay in `_dims` for
 * `tutorialEnded` or `cleanUp`.
 */
#include "tutorial/guides/BringForward.h"

#include "core/actions/ObjectSearch.h"
#include "engine/object/Register.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "tutorial/guides/Spotlight.h"

using namespace engine;

namespace Vostrand::Tutorial {

REGISTER(BringForward::BringForwardStep, TutorialTarget) {
    field("parentString", &BringForwardStep::parentString);
    field("imageFlash", &BringForwardStep::imageFlash);
    field("behaviour", &BringForwardStep::behaviour);
    field("sendMessages", &BringForwardStep::sendMessages);
    field("dimBackground", &BringForwardStep::dimBackground);
}

REGISTER(BringForward, GuidingStep) {
    field("steps", &BringForward::_steps);
    field("clearingMode", &BringForward::_clearingMode);
}

void BringForward::check(const Complain &complain) const {
    for (const BringForwardStep &step : _steps)
        step.check("steps", complain);
}

void BringForward::play(Callback callback, int step) {
    TutorialStep::play(std::move(callback), step);
    putUpBlock();
    doNext();
}

void BringForward::doNext() {
    // An optional step may have hidden the block, so it is put back before the next search.
    _block->object().setActive(true);
    _block->setTarget(nullptr);
    if (_currentStep >= _steps.size()) {
        takeDownBlock();
        return playCallback();
    }
    // The index moves on before the search, so a target that is not found is skipped and not
    // sought again.
    const BringForwardStep &step = _steps[_currentStep++];
    lookFor(step, [this, &step](const Object &target) {
        if (target && _clearingMode == ClearingMode::Retain)
            return retain(target, step);
        if (target)
            clearDim(target, step);
        doNext();
    });
}

void BringForward::retain(const Object &target, const BringForwardStep &step) {
    _block->object().setActive(step.behaviour == Behaviour::Forced);
    _block->allowDown = step.sendMessages;
    _block->allowClickAnywhere = true;
    _block->setTarget(target);
    const auto dim = _dims.emplace_back(step.dimBackground ? Spotlight::Make(target, CanvasManager::Layer::Modal)
                                                           : Spotlight::MakeWithoutDim(target));
    if (step.imageFlash)
        dim->pulse();
    if (!step.dimBackground)
        return doNext();
    // Both waits are kept in `_wait`, the second replacing the first, so `cleanUp` can cancel
    // whichever is pending.
    _wait = after(0, this, [this, dim] {
        dim->lift();
        dim->darken();
        _wait = after(Spotlight::fadeSeconds, this, [this] { doNext(); });
    });
}

void BringForward::clearDim(const Object &target, const BringForwardStep &step) {
    if (const auto dim = Spotlight::On(target))
        dim->clear(true);
    // Without a dim the target was never moved, so there is no parent to restore.
    if (!target || !step.dimBackground || step.parentString.empty())
        return;
    if (const Object home = Helpers::findByPath(step.parentString)) {
        target->setParent(home);
        target->toBack();
    }
}

void BringForward::cleanUp() {
    GuidingStep::cleanUp();
    _wait.cancel();
    tutorialEnded();
}

void BringForward::tutorialEnded() {
    // The list is emptied first, so a second call, such as the one from `cleanUp` after the
    // tutorial has ended, finds nothing to clear.
    for (const Ref<Spotlight> &dim : std::exchange(_dims, {}))
        if (dim)
            dim->clear(false);
}

} // namespace Vostrand::Tutorial
