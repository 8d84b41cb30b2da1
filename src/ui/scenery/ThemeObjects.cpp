/*
 * Passes one active state on to the objects of a theme and skips null references, so a list may
 * have gaps.
 */
#include "ui/scenery/ThemeObjects.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ThemeObjects, Registered) {
    field("_themeObjects", &ThemeObjects::_themeObjects);
}

void ThemeObjects::setActive(bool active) const {
    for (const Ref<SceneObject> &object : _themeObjects)
        if (object)
            object->setActive(active);
}
