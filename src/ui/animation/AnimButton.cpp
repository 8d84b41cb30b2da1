/*
 * Turns the router's down, up and click into a squeeze, a wobble and the button's events. Two
 * sequences take turns at the size: _seq pulses while the button is idle, and _squeeze plays the
 * press and the wobble after it. Both write through setSize, which remembers the size in _size,
 * and a scale that differs from it tells them that something else is scaling the button. _isDown
 * lasts from press to release, while _holdFired stays set until the next press or until the button
 * is enabled again, to keep back the click after a hold.
 */
#include "ui/animation/AnimButton.h"

#include "engine/draw/HitArea.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/ui/PointerRouter.h"
#include "engine/ui/ScrollView.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

REGISTER(AnimButton, Button) {
    field("eventTrigger", &AnimButton::eventTrigger);
    field("affectedTransform", &AnimButton::affectedTransform);
    field("affectedTransformList", &AnimButton::affectedTransformList);
    field("animateScale", &AnimButton::animateScale);
    field("duration", &AnimButton::duration);
    field("scaleDownSize", &AnimButton::scaleDownSize);
    field("scaleUpSize", &AnimButton::scaleUpSize);
    field("flip", &AnimButton::flip);
    field("clearAfterHold", &AnimButton::clearAfterHold);
    field("playSound", &AnimButton::playSound);
    field("_afterClick", &AnimButton::_afterClick);
    field("_pointerDown", &AnimButton::_pointerDown);
    field("_pointerUp", &AnimButton::_pointerUp);
    field("_pointerHold", &AnimButton::_pointerHold);
    field("_pointerClick", &AnimButton::_pointerClick);
    // So each copy learns it from its template, before any animation has touched its scale.
    property("authoredScale", &AnimButton::authoredScale, &AnimButton::setAuthoredScale);
    method("manualInteractableChange", &AnimButton::manualInteractableChange);
    method("setLooping", &AnimButton::setLooping);
    method("stopLooping", &AnimButton::stopLooping);
    method("scaleButtonDown", &AnimButton::scaleButtonDown);
    method("scaleButtonUp", &AnimButton::scaleButtonUp);
    // The cast picks the overload without an event; the one that takes a PointerEvent does
    // nothing.
    method("pointerClick", static_cast<void (AnimButton::*)()>(&AnimButton::pointerClick));
}

// Also the time until a hold, because checkOnHold runs when the squeeze completes.
static constexpr float pressSeconds = 0.5f;
static constexpr float wobbleSeconds = 1;
static constexpr float squeezeAtOnce = 0.35f; // of the whole way, so that the shortest tap is seen
static constexpr float pulseSize = 1.1f;

void AnimButton::enabled() {
    // From here on affectedTransform is set, which setSize and shownSize rely on.
    affectedTransform = &affected();
    // Must come before setSize. Otherwise the written scale would be taken for the authored one:
    // with 2 authored and a scaleUpSize of 1.1, the first size gives 2.2, and the next would give
    // 2.42.
    setAuthoredScale(authoredScale());
    _holdFired = false;
    setSize(scaleUpSize);
    if (animateScale)
        setLooping();
}

void AnimButton::started() {
    setTriggers();
}

// A hidden button hears of no release.
void AnimButton::disabled() {
    Button::disabled();
    _squeeze.kill();
    // Ends the press without raising _pointerUp; enabled() restores the size.
    if (_isDown)
        endPress();
}

void AnimButton::setTriggers() {
    if (!eventTrigger)
        eventTrigger = object().component<PointerRouter>();
    if (!eventTrigger)
        eventTrigger = object().add<PointerRouter>();
    // Calling this again doesn't bind the button twice, but whatever others had bound to this
    // router is dropped too.
    eventTrigger->clear();
    listen(eventTrigger->down, [this] { scaleButtonDown(); });
    listen(eventTrigger->up, [this] { scaleButtonUp(); });
    listen(eventTrigger->click, [this] { pointerClick(); });
}

// --- The size ---

glm::vec3 AnimButton::authoredScale() const {
    // A height of 0 can't serve as a base: each size would come out as 0, and shownSize divides by
    // it.
    const glm::vec3 scale = _authoredScale.value_or(affected().transform().localScale());
    return scale.y != 0 ? scale : glm::vec3(1);
}

// Only x is mirrored. With 2 authored on each axis, flip and a size of 0.85 give (-1.7, 1.7, 1.7),
// and shownSize reads y so that the sign doesn't matter.
glm::vec3 AnimButton::scaleOf(float size) const {
    return authoredScale() * glm::vec3(flip ? -size : size, size, size);
}

glm::vec3 AnimButton::RestingScale(const SceneObject &object) {
    const auto button = object.component<AnimButton>();
    return button && &button->affected() == &object ? button->scaleOf(button->scaleUpSize) : glm::vec3(1);
}

void AnimButton::setSize(float size) {
    _size = size;
    affectedTransform->transform().setLocalScale(scaleOf(size));
}

// Comparing floats exactly works here because both sides come from the same scaleOf; a scale
// written by anyone else shows up as a difference.
bool AnimButton::hasSize(float size) const {
    return affectedTransform && affectedTransform->transform().localScale() == scaleOf(size);
}

// Whoever wrote it.
float AnimButton::shownSize() const {
    return affectedTransform->transform().localScale().y / authoredScale().y;
}

// Gives way to whatever else scales the button: one that pops out with its screen must not wobble back into view.
Sequence AnimButton::sizeSteps(float from, float to, float seconds, Ease ease) {
    // The tween starts from the given size rather than from the scale it finds. Callers therefore
    // write that size first, or the check in write fails and nothing moves.
    const auto read = [from] { return double(from); };
    const auto write = [this](double size) {
        if (hasSize(_size))
            setSize(float(size));
    };
    return Sequence::make().on(affectedTransform).append(tween(this, read, write, to, seconds).ease(ease));
}

void AnimButton::setLooping() {
    if (!_seq.isActive())
        _seq = sizeSteps(scaleUpSize, pulseSize, duration, Ease::Linear).loops(-1, LoopKind::BackAndForth);
}

void AnimButton::stopLooping() {
    motion::kill(affectedTransform);
}

// A pulse that gave way begins anew when the button is back at rest.
void AnimButton::lateUpdate() {
    Button::lateUpdate();
    // If the pulse last wrote 1.04 and a screen then popped the button out and back to 1, the
    // scale no longer matches 1.04 but does match the resting size.
    if (_seq.isActive() && !hasSize(_size) && hasSize(scaleUpSize)) {
        // Brings _size back in line with the scale, without which the restarted pulse would go on
        // giving way.
        setSize(scaleUpSize);
        _seq.restart();
    }
}

// --- Press, hold, release, click ---

void AnimButton::scaleButtonDown() {
    if (_isDown || !interactable() || !isActive())
        return;
    _isDown = true;
    _holdFired = false;
    _seq.kill();
    _squeeze.kill();
    // Before the size is changed, since it reads the size shown now, perhaps in the middle of a
    // pulse.
    keepUnderFinger();

    // From 1 to 0.85 this jumps to 0.9475 at once, and the tween covers the rest.
    setSize(glm::mix(scaleUpSize, scaleDownSize, squeezeAtOnce));
    _squeeze = sizeSteps(_size, scaleDownSize, pressSeconds, Ease::OutQuad);
    _squeeze.onComplete(this, [this] { checkOnHold(); });
    for (const auto &other : affectedTransformList)
        scale(other, scaleDownSize, pressSeconds);
    _pointerDown.raise();
}

// Or a press near the edge would be lost as the button shrinks away from it.
void AnimButton::keepUnderFinger() {
    // When something else squeezes, the button's own object keeps its size and needs no larger
    // reach.
    if (affectedTransform.get() != &object() || scaleDownSize <= 0)
        return;
    _grip = object().add<HitArea>();
    // Makes up for the shrinking: pressed at a pulse of 1.1 with a scaleDownSize of 0.85, the
    // reach becomes about 1.29, which covers the former size.
    _grip->setReach(std::max({shownSize(), scaleUpSize, scaleDownSize}) / scaleDownSize);
}

void AnimButton::checkOnHold() {
    // Without a binding for the hold _holdFired stays false, so a long press still ends in a
    // click.
    if (!_isDown || _holdFired || _pointerHold.bindings.empty() || !isReallyInteractable())
        return;
    _holdFired = true;
    pointerHold();
}

void AnimButton::pointerHold() {
    playButtonSound();
    if (clearAfterHold)
        resetLook();
    _pointerHold.raise();
}

void AnimButton::scaleButtonUp() {
    // A drag has already released the button, so the router's own release finds nothing to do and
    // _pointerUp is raised once.
    if (!_isDown)
        return;
    _squeeze.kill();
    _seq.kill();
    endPress();
    // The wobble starts from the size that is seen, also when the squeeze was cut short or other
    // code scaled the button.
    if (const float size = shownSize(); size > 0) // else it has popped out
        setSize(size);
    _squeeze = sizeSteps(_size, scaleUpSize, wobbleSeconds, Ease::OutElastic);
    if (animateScale)
        _squeeze.onComplete(this, [this] { setLooping(); });
    _pointerUp.raise();
}

void AnimButton::endPress() {
    _isDown = false;
    if (_grip)
        SceneObject::remove(_grip);
    // Back to a plain 1: unlike the button, these objects have no authored scale to return to.
    for (const auto &other : affectedTransformList)
        scale(other, 1, pressSeconds);
}

void AnimButton::pointerClick() {
    // The release comes before the click, so this can't ask _isDown; _holdFired still tells that
    // the press became a hold.
    if (_holdFired || ScrollView::isDraggedAround(object()) || !isReallyInteractable())
        return;
    click.raise();
    _afterClick.raise();
    playButtonSound();
}

void AnimButton::playButtonSound() const {
    if (playSound)
        SoundPlayer::PlaySound("buttonPress");
}

// --- Drags are the list's ---

void AnimButton::beginDrag(PointerEvent &event) {
    // Looked up anew for each drag; null when there is no list, and then drag and endDrag do
    // nothing.
    _scrollView = ScrollView::around(object());
    if (!_scrollView)
        return;
    _scrollView->beginDrag(event);
    resetLook();
    // Ends the squeeze early, so that scrolling with a finger on the button never turns into a
    // hold.
    scaleButtonUp();
}

void AnimButton::drag(PointerEvent &event) {
    if (_scrollView)
        _scrollView->drag(event);
}

void AnimButton::endDrag(PointerEvent &event) {
    if (_scrollView)
        _scrollView->endDrag(event);
}
