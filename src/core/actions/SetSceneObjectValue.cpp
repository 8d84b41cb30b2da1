/*
 * Switches an authored object on or off and goes on at once.
 */
#include "core/actions/SetSceneObjectValue.h"

#include "engine/object/Register.h"

REGISTER(SetSceneObjectValue, ActionItem) {
    field("_target", &SetSceneObjectValue::_target).required();
    field("active", &SetSceneObjectValue::active);
}

void SetSceneObjectValue::run(std::function<void()> callback) {
    _target->setActive(active);
    // Calling an empty std::function would throw.
    if (callback)
        callback();
}
