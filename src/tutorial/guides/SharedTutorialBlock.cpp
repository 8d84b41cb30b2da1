/*
 * Puts a clear sheet over the screen and decides for each pointer event whether the target gets
 * it. Clicks need `allowClick`, and are framed by events so that a guide can act before and after
 * the target reacts. Presses and drags need `allowDown` as well as a pointer on the target. A
 * press is remembered until its release, which then goes to the same object even if the target has
 * been changed since.
 */
#include "tutorial/guides/SharedTutorialBlock.h"

#include "core/creation/Creation.h"
#include "engine/draw/Image.h"
#include "engine/input/HitTest.h"
#include "engine/object/Register.h"
#include "ui/input/InputManager.h"

#include <algorithm>

using namespace engine;

namespace Vostrand::Tutorial {

namespace {

// Calls the method on each active component that implements the handler, so one object may react
// several times to one event. The cast gives null for the others.
template <class Handler>
void tell(const SceneObject &object, void (Handler::*method)(PointerEvent &), PointerEvent &event) {
    for (const Ref<Component> &component : object.components<Component>())
        if (component && component->isActive())
            if (Handler *handler = castComponent<Handler>(*component))
                (handler->*method)(event);
}

void send(const Ref<SceneObject> &object, SharedTutorialBlock::Message message, PointerEvent &event) {
    using enum SharedTutorialBlock::Message;
    if (!object)
        return;
    switch (message) {
    case Down:
        return tell(*object, &IPointerDown::pointerDown, event);
    case Up:
        return tell(*object, &IPointerUp::pointerUp, event);
    case Drag:
        return tell(*object, &IDrag::drag, event);
    case Click:
        return tell(*object, &IPointerClick::pointerClick, event);
    }
}

// Stands in when the shared template can't be created. The anchors stretch it over its parent, and
// the size delta makes it 600 units wider and higher. The alpha of 0 keeps it clear.
Ref<SharedTutorialBlock> buildBlock() {
    const auto made = SceneObject::make("Tutorial Blocker");
    made->transform().makeRect();
    made->transform().setAnchors({0, 0}, {1, 1});
    made->transform().setSizeDelta({600, 600});
    made->add<Image>()->setColour({0, 0, 0, 0});
    return made->add<SharedTutorialBlock>();
}

} // namespace

REGISTER(SharedTutorialBlock, Component) {
    field("allowClick", &SharedTutorialBlock::allowClick);
    field("allowDown", &SharedTutorialBlock::allowDown);
    field("allowClickAnywhere", &SharedTutorialBlock::allowClickAnywhere);
}

Ref<SharedTutorialBlock> SharedTutorialBlock::Make(CanvasManager::Layer layer) {
    const auto block = Helpers::create<SharedTutorialBlock>("shared/sharedTutorialBlock");
    return (block ? block : buildBlock())->make(layer);
}

Ref<SharedTutorialBlock> SharedTutorialBlock::make(CanvasManager::Layer layer) {
    TransformExtensions::SetCanvasLayer(object(), layer);
    return this;
}

// What the key opens would lie behind the block, out of reach.
void SharedTutorialBlock::created() {
    InputManager::IgnoreBackKeyWhileActive(this);
}

bool SharedTutorialBlock::isOnTarget(const PointerEvent &event) const {
    if (!_target)
        return false;
    // Without a graphic that takes taps the target can't be found by a hit test, so its rectangle
    // decides.
    if (const Graphic *graphic = _target->activeComponent<Graphic>(); !graphic || !graphic->takesTaps())
        return _target->transform().containsScreenPoint(event.position);
    // The block itself lies under the pointer too, so the whole list is searched, not just its
    // first entry.
    const auto hits = HitTest::all(event.position);
    return std::ranges::find(hits, _target) != hits.end();
}

// Objects with a block on them are left out, so an event that a block has caught isn't handed back
// to it.
void SharedTutorialBlock::passAlong(Message message, PointerEvent &event) {
    for (const Object &hit : HitTest::all(event.position))
        if (hit && !hit->component<SharedTutorialBlock>())
            send(hit, message, event);
}

void SharedTutorialBlock::letThrough(Message message, PointerEvent &event) {
    if (allowDown && isOnTarget(event))
        send(_target, message, event);
}

void SharedTutorialBlock::pointerDown(PointerEvent &event) {
    letThrough(Message::Down, event);
    if (allowDown && isOnTarget(event))
        _pressed = _target;
}

// Wherever the finger has gone meanwhile: the target would stay pressed.
void SharedTutorialBlock::pointerUp(PointerEvent &event) {
    // `_pressed` is emptied before the release is sent. If the target's handler turns the block
    // off, `disabled` then finds nothing to release a second time.
    if (const Object pressed = std::exchange(_pressed, nullptr))
        send(pressed, Message::Up, event);
    else
        letThrough(Message::Up, event);
}

// A block that is turned off between press and release still owes the target its release, so it
// sends one with a default event. Without a press, `send` gets null and does nothing.
void SharedTutorialBlock::disabled() {
    PointerEvent lifted;
    send(std::exchange(_pressed, nullptr), Message::Up, lifted);
}

// The end of a drag isn't a click and raises no miss either, unless clicks count anywhere. With
// `allowClickAnywhere` a tap far from the target still clicks it, and both hit events are raised
// even without a target.
void SharedTutorialBlock::pointerClick(PointerEvent &event) {
    if (!allowClick || (event.dragged && !allowClickAnywhere))
        return;
    if (!allowClickAnywhere && !isOnTarget(event))
        return OnBlockMiss.raise();
    OnBeforeHit.raise();
    send(_target, Message::Click, event);
    // Has to come after the click: the listener of `Tapigator` clears the target here, and the
    // click would then reach nobody.
    OnBlockHit.raise();
}

bool SharedTutorialBlock::belongsToOneFinger() const {
    const auto *clicks = _target ? _target->activeComponent<IPointerClick>() : nullptr;
    return !clicks || clicks->belongsToOneFinger();
}

} // namespace Vostrand::Tutorial
