#include "engine/object/Component.h"

#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"

namespace engine {

// The root of all components: its base is itself in name only.
REGISTER(Component, Object) {
    method("setEnabled", &Component::setEnabled);
}

Component::~Component() = default;

void Component::setEnabled(bool enabled) {
    if (_enabled == enabled)
        return;
    _enabled = enabled;
    if (!_object->isActive())
        return;
    if (enabled)
        _object->wake(*this);
    else
        _object->sleep(*this);
}

} // namespace engine
