#include "engine/ui/Control.h"

#include "engine/base/Time.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/object/Register.h"

namespace engine {

REGISTER(Control, Component) {
    field("interactable", &Control::_interactable);
    field("target", &Control::_target);
    field("pressedSprite", &Control::_pressedSprite);
    field("disabledSprite", &Control::_disabledSprite);
    field("ownSprite", &Control::_ownSprite); // for copies of a control that is pressed or off
    field("pressedTint", &Control::_pressedTint);
    field("disabledTint", &Control::_disabledTint);
    method("setInteractable", &Control::setInteractable);
    method("resetLook", &Control::resetLook);
}

void Control::setInteractable(bool interactable) {
    _interactable = interactable;
    refreshLook();
}

bool Control::isReallyInteractable() const {
    if (!_interactable)
        return false;
    for (const SceneObject *above = &object(); above; above = above->rawParent())
        for (Component *component : above->rawComponents())
            if (const auto *group = castComponent<CanvasGroup>(*component);
                group && group->isActive() && !group->interactable())
                return false;
    return true;
}

void Control::setTarget(const Ref<Graphic> &target) {
    show(Look::Normal);
    _target = target;
    refreshLook();
}

void Control::resetLook() {
    _held = false;
    refreshLook();
}

void Control::created() {
    if (!_target)
        _target = object().component<Graphic>();
    if (const Ref<Image> image = _ownSprite ? _target.as<Image>() : nullptr)
        image->setSprite(std::exchange(_ownSprite, nullptr));
    if (_look != Look::Normal) // it was switched off before it was first shown
        show(_look);
}

// Groups above may have changed. One that is off for a moment, as for a quick answer of the server, makes no flicker.
void Control::lateUpdate() {
    constexpr float moment = 0.3f;
    _grace = isReallyInteractable() ? moment : _interactable ? _grace - Time::unscaledFrame() : 0;
    refreshLook();
}

void Control::disabled() {
    _held = false;
    _pointersOver = 0;
    show(Look::Normal);
}

void Control::pointerEnter(PointerEvent &) {
    ++_pointersOver;
    refreshLook();
}

void Control::pointerExit(PointerEvent &) {
    _pointersOver = std::max(_pointersOver - 1, 0);
    refreshLook();
}

void Control::pointerDown(PointerEvent &) {
    _held = true;
    refreshLook();
}

void Control::pointerUp(PointerEvent &) {
    _held = false;
    refreshLook();
}

void Control::refreshLook() {
    const bool pressed = _held && _pointersOver > 0;
    const bool looksOn = _interactable && (_grace > 0 || isReallyInteractable());
    const Look look = !looksOn ? Look::Disabled : pressed ? Look::Pressed : Look::Normal;
    if (look != _look)
        show(look);
}

void Control::show(Look look) {
    _look = look;
    if (!_target)
        return;
    const bool pressed = look == Look::Pressed, off = look == Look::Disabled;
    const Ref<Sprite> sprite = pressed ? _pressedSprite : off ? _disabledSprite : nullptr;
    showSprite(sprite);
    _target->setTint(sprite || look == Look::Normal ? white : pressed ? _pressedTint : _disabledTint);
}

void Control::showSprite(const Ref<Sprite> &sprite) {
    const Ref<Image> image = _target.as<Image>();
    if (!image || sprite == _stateSprite)
        return;
    if (!_stateSprite || image->sprite() != _stateSprite) // somebody may have given it another one meanwhile
        _ownSprite = image->sprite();
    image->setSprite(sprite ? sprite : _ownSprite);
    _stateSprite = sprite;
    if (!sprite)
        _ownSprite = nullptr;
}

} // namespace engine
