/*
 * Writes an authored text into a field of a component, found by its name.
 */
#include "core/actions/SetComponentValue.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SetComponentValue, ActionItem) {
    field("component", &SetComponentValue::component).required();
    field("propertyName", &SetComponentValue::propertyName);
    field("_value", &SetComponentValue::_value);
}

void SetComponentValue::run(std::function<void()> callback) {
    // A missing component and an unknown field name end in the same message.
    const Field *property = component ? component->classInfo().field(propertyName) : nullptr;
    if (!property) {
        complain("Could not find property : " + propertyName);
        return;
    }
    // A text that doesn't fit the field is refused; then neither fieldsWritten() nor the callback
    // follows, and the sequence ends here.
    if (!property->set(*component, _value, sceneContext())) {
        complain("\"" + _value + "\" is no value for " + property->description);
        return;
    }
    component->fieldsWritten();
    callback();
}
