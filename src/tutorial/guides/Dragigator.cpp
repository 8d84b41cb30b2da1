/*
 * Moves a hand along the positions of its targets until a condition on a component holds. `play`
 * lets `setup` measure the way and start the looping tween, then asks for the condition at once;
 * `update` asks again whenever it runs. When the condition holds, the gesture is taken down and
 * the step's callback is played. If the template or a target is missing, the callback is played
 * straight away and no hand appears.
 */
#include "tutorial/guides/Dragigator.h"

#include "engine/base/Log.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/motion/Sequence.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Template.h"
#include "tutorial/guides/GuidingStep.h"
#include "tutorial/steps/Blocker.h"
#include "ui/canvas/CanvasManager.h"

using namespace engine;

namespace Vostrand::Tutorial {

REGISTER(Dragigator::DragigatorStep, TutorialTarget) {
    field("duration", &DragigatorStep::duration);
}

REGISTER(Dragigator, TutorialStep) {
    field("arrowTemplate", &Dragigator::_arrowTemplate).required();
    field("steps", &Dragigator::_steps);
    field("moduleName", &Dragigator::_moduleName);
    field("memberName", &Dragigator::_memberName);
    field("memberType", &Dragigator::_memberType);
    field("parameters", &Dragigator::_parameters);
}

MemberCall Dragigator::condition() const {
    return {_moduleName, _memberName, _parameters, _memberType};
}

void Dragigator::check(const Complain &complain) const {
    if (_steps.size() < 2)
        complain("steps", "a drag needs two points or more");
    for (const DragigatorStep &step : _steps)
        step.check("steps", complain);
    if (const std::string mistake = condition().mistake("Boolean"); !mistake.empty())
        complain("memberName", mistake);
}

void Dragigator::play(Callback callback, int step) {
    TutorialStep::play(std::move(callback), step);
    if (setup())
        update();
    else
        playCallback();
}

Ref<SceneObject> Dragigator::getTarget(const DragigatorStep &point) const {
    const auto target = point.find(*parent);
    if (!target && point.referenceType == TutorialTarget::ReferenceType::PathString)
        log::error("Could not find object with path: " + point.pathString + "!");
    return target;
}

bool Dragigator::setup() {
    if (!_arrowTemplate) {
        reportMissingTemplate("Dragigator");
        return false;
    }
    // The positions are read once, so the hand does not follow a target that moves later.
    std::vector<glm::vec3> way;
    for (const DragigatorStep &point : _steps)
        if (const auto target = getTarget(point))
            way.push_back(target->transform().worldPosition());
    // One missing point drops the whole gesture: with three steps and two targets found, 2 is less
    // than 3. This also keeps `way` and `_steps` matched by index, which `positionArrow` relies
    // on.
    if (way.size() < _steps.size() || way.size() < 2)
        return false;
    positionArrow(way);
    return true;
}

void Dragigator::positionArrow(const std::vector<glm::vec3> &way) {
    _arrow = _arrowTemplate->make(CanvasManager::GetLayer(CanvasManager::Layer::TopMost));
    _arrow->transform().setWorldPosition(way.front());
    Blocker::Suspend();
    const auto group = _arrow->component<CanvasGroup>() ? _arrow->component<CanvasGroup>() : _arrow->add<CanvasGroup>();
    group->setAlpha(0);
    Sequence gesture = Sequence::make();
    // The hand fades in while it is already on its way to the second point; the other stretches
    // follow in turn, then it fades out. With durations of 1, 2 and 3 for three points, a round
    // takes 2 + 3 + 0.5 = 5.5 seconds; the duration of the first point plays no part.
    gesture.append(fade(group, 1, 0.5f)).join(moveWorld(_arrow, way[1], _steps[1].duration));
    for (std::size_t i = 2; i < way.size(); ++i)
        gesture.append(moveWorld(_arrow, way[i], _steps[i].duration));
    _animationTween = gesture.append(fade(group, 0, 0.5f)).loops(-1);
}

bool Dragigator::waitForBoolChecker() const {
    const auto done = condition().evaluate(findModuleByName(_moduleName));
    // No result counts as done, since a step that waited for a member it can't ask would never
    // end.
    return !done || done->flag();
}

void Dragigator::update() {
    if (!active || !waitForBoolChecker())
        return;
    endGesture();
    playCallback();
}

void Dragigator::endGesture() {
    _animationTween.kill();
    // `cleanUp` comes here as well, perhaps when no hand was ever made. The test ties `Unsuspend`
    // to the `Suspend` in `positionArrow`, so that the two stay in balance.
    if (_arrow) {
        _arrow->destroy();
        Blocker::Unsuspend();
    }
}

void Dragigator::cleanUp() {
    TutorialStep::cleanUp();
    endGesture();
}

} // namespace Vostrand::Tutorial
