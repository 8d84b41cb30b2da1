#include "engine/ui/Control.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"

namespace engine {

REGISTER(Control, Component) {
    field("interactable", &Control::_interactable);
    field("target", &Control::_target);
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
}

// Groups above may have changed.
void Control::lateUpdate() {
    refreshLook();
}

void Control::disabled() {
    _held = _under = false;
    show(Look::Normal);
}

void Control::pointerEnter(PointerEvent &) {
    _under = true;
    refreshLook();
}

void Control::pointerExit(PointerEvent &) {
    _under = false;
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
    const Look look = !isReallyInteractable() ? Look::Disabled : _held && _under ? Look::Pressed : Look::Normal;
    if (look != _look)
        show(look);
}

void Control::show(Look look) {
    _look = look;
    if (_target)
        _target->setTint(look == Look::Pressed ? _pressedTint : look == Look::Disabled ? _disabledTint : white);
}

} // namespace engine
