/*
 * Lifts an element out of its parent into a frame on the dim, with a placeholder left in the
 * layout. After each update the frame copies the place of the old parent, and the pulse then
 * scales the element on top of whatever else scales it. `putBack` undoes both, and also tidies up
 * when the game has moved or destroyed something. A spotlight made with `Make` has to end with
 * `clear`, which lets the `Blocker` return.
 */
#include "tutorial/guides/Spotlight.h"

#include "engine/base/Time.h"
#include "engine/draw/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "tutorial/guides/SharedTutorialBlock.h"
#include "tutorial/steps/Blocker.h"

#include <numbers>

using namespace engine;

namespace Vostrand::Tutorial {

namespace {

void takeShapeOf(const Transform &original, Transform &copy) {
    copy.makeRect();
    copy.setPivot(original.pivot());
    copy.setSizeDelta(original.rect().size());
}

Ref<SceneObject> placeHolderFor(const SceneObject &target) {
    const auto made = SceneObject::make("placeholder", target.parent());
    made->setSiblingIndex(target.siblingIndex());
    takeShapeOf(target.transform(), made->transform());
    const auto wish = made->add<LayoutElement>();
    const glm::vec2 size = target.transform().rect().size();
    wish->setMinimumWidth(size.x);
    wish->setMinimumHeight(size.y);
    // An element that its layout ignores leaves no gap, so its placeholder must be ignored too.
    if (const auto own = target.component<LayoutElement>())
        wish->setIgnoresLayout(own->ignoresLayout());
    return made;
}

} // namespace

REGISTER(Spotlight, Component) {}

Ref<Spotlight> Spotlight::Make(const Object &target, CanvasManager::Layer layer) {
    const auto made = SharedTutorialBlock::Make(layer)->object().add<Spotlight>();
    made->object().setName("tutorialDim");
    made->_target = target;
    made->_suspendsBlocker = true;
    Blocker::Suspend();
    return made;
}

Ref<Spotlight> Spotlight::MakeWithoutDim(const Object &target) {
    const auto made = SceneObject::make("tutorialPulse")->add<Spotlight>();
    made->_target = target;
    return made;
}

// `putBack` empties `_target`, so a dim that is only fading out is no longer found.
Ref<Spotlight> Spotlight::On(const Object &target) {
    for (const Ref<Spotlight> &each : Scene::all<Spotlight>())
        if (target && each->_target == target)
            return each;
    return nullptr;
}

void Spotlight::pulse() {
    _pulseSeconds = 0;
    _ownScale = _pulsedScale = _target->transform().localScale();
}

// No tween, since the element may have one of its own, such as its entrance: the pulse comes on top of that.
void Spotlight::advancePulse() {
    Transform &place = _target->transform();
    // A scale other than the one written last frame was set by something else, and becomes the new
    // base of the pulse.
    if (place.localScale() != _pulsedScale)
        _ownScale = place.localScale();
    *_pulseSeconds += Time::frame();
    // The factor runs from 1 at 0 seconds to 1.1 at 1 second and back to 1 at 2 seconds.
    _pulsedScale = _ownScale * float(1.05 - 0.05 * std::cos(*_pulseSeconds * std::numbers::pi));
    place.setLocalScale(_pulsedScale);
}

// The placeholder comes first, since it reads the parent and sibling index that the element is
// about to lose. The frame must match the old parent before the element moves in with its local
// values unchanged, or it would jump.
void Spotlight::lift() {
    if (!_target || !_target->parent())
        return;
    _targetParent = _target->parent();
    _placeHolder = placeHolderFor(*_target);
    _frame = SceneObject::make("frame", &object());
    followParent();
    _target->setParent(_frame, false);
}

void Spotlight::followParent() {
    const Transform &original = _targetParent->transform();
    Transform &place = _frame->transform();
    takeShapeOf(original, place);
    // Cancels the scale of the dim: a parent at world scale 0.5 under a dim at 2 needs a local
    // scale of 0.25.
    place.setLocalScale(original.worldScale() / object().transform().worldScale());
    place.setWorldAngles(original.worldAngles());
    place.setWorldPosition(original.worldPosition());
    _frame->setActive(_targetParent->isActive());
}

// When the element has been taken elsewhere, or it or its old parent is gone, the frame has no
// more use and is removed.
void Spotlight::lateUpdate() {
    if (_frame && _target && _targetParent && _target->parent() == _frame)
        followParent();
    else if (_frame)
        putBack();
    if (_target && _pulseSeconds)
        advancePulse();
}

void Spotlight::darken() {
    _fade = fade(object().component<Image>(), 0.7f, fadeSeconds);
}

// An element that the game has taken stays where it is now, and a scale set by others is left
// alone. Otherwise it takes the placeholder's present index, which is right even if siblings came
// or went. The frame is destroyed last, since it would take the element with it.
void Spotlight::putBack() {
    const Object target = std::exchange(_target, nullptr), frame = std::exchange(_frame, nullptr);
    const bool wasTaken = target && frame && target->parent() != frame;
    if (target && _pulseSeconds && target->transform().localScale() == _pulsedScale)
        target->transform().setLocalScale(_ownScale);
    if (target && frame && !wasTaken && _targetParent) {
        target->setParent(_targetParent, false);
        if (_placeHolder)
            target->setSiblingIndex(_placeHolder->siblingIndex());
    }
    for (const Object &helper : {frame, _placeHolder})
        if (helper)
            helper->destroy();
}

// The flag is swapped out so that a second call can't unsuspend the `Blocker` twice. A spotlight
// without a picture, or with a clear one, has nothing to fade and goes at once.
void Spotlight::clear(bool fades) {
    putBack();
    if (std::exchange(_suspendsBlocker, false))
        Blocker::Unsuspend();
    _fade.kill();
    const auto dim = object().component<Image>();
    if (!fades || !dim || dim->colour().alpha == 0)
        return object().destroy();
    // The game can be tapped again while the dim is still fading.
    dim->setTakesTaps(false);
    _fade = fade(dim, 0, fadeSeconds).onComplete(this, [this] { object().destroy(); });
}

} // namespace Vostrand::Tutorial
