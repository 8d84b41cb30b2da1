#pragma once

#include "engine/object/SceneObject.h"
#include "engine/value/Value.h"

#include <concepts>
#include <string>
#include <vector>

class Camera;

// A place on the screen that something flies from or to. It is made, without naming it, from whatever a caller has: an
// object or one of its components, a point in pixels, an object's name, or a JSON list of names of which the first that
// exists counts. An object is followed while it moves. With nothing, or with names that don't exist, it is the first
// object of the setting "atob_recevier_default" that is on the screen.
class ScreenPosition {
public:
    ScreenPosition() = default;
    ScreenPosition(std::nullptr_t) {}
    ScreenPosition(glm::vec3 point) : _raw(point), _useDefault(false) {}
    ScreenPosition(const engine::Ref<engine::SceneObject> &object);
    ScreenPosition(engine::SceneObject &object) : ScreenPosition(engine::Ref(&object)) {}
    template <std::derived_from<engine::Component> T> ScreenPosition(const engine::Ref<T> &part)
        : ScreenPosition(engine::Ref(part ? &part->object() : nullptr)) {}
    ScreenPosition(std::string_view names);
    ScreenPosition(const std::string &names) : ScreenPosition(std::string_view(names)) {}
    ScreenPosition(const char *names) : ScreenPosition(std::string_view(names)) {}

    // From a loose value: a text, an object, a component, a point or a ScreenPosition, which stays as it is. All
    // cameras show a point at the same spot; for an `outputSpace` it lies at depth 0.
    static ScreenPosition Create(const engine::Value &place, const Camera *objectCamera = nullptr,
                                 const Camera *outputSpace = nullptr);
    // The names of the fallback objects; the setting is read once.
    static std::vector<std::string> &DefaultFallbackLocation();

    // In pixels; of a rectangle its middle. An object that has gone stays where it was last asked for.
    glm::vec3 position() const;

private:
    static ScreenPosition from(const engine::Value &place);
    glm::vec3 point() const;

    engine::Ref<engine::SceneObject> _transform;
    mutable glm::vec3 _raw{0};
    bool _useDefault = true;
    const Camera *_targetCam = nullptr;
};
