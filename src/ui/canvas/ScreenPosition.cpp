/*
 * Reduces whatever it is given to an object, a fixed point or the default, and works out the point
 * only when asked. Given names are looked up once, at construction, while the fallback names are
 * searched at each query. `point` chooses the source and `position` adapts its result to the
 * output camera.
 */
#include "ui/canvas/ScreenPosition.h"

#include "core/config/Settings.h"
#include "core/effects/ScreenPlace.h"
#include "engine/base/Static.h"
#include "engine/object/Scene.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <optional>

using namespace engine;

namespace {

Static<std::optional<std::vector<std::string>>> fallback;

// Empty when the text is no JSON list.
std::vector<std::string> namesIn(std::string_view text) {
    std::vector<std::string> names;
    if (const Value list = json::decode(text); list.isList())
        for (const Value &name : list.list())
            if (name.isText())
                names.emplace_back(name.text());
    return names;
}

Ref<SceneObject> firstOnScreen(const std::vector<std::string> &names) {
    for (const std::string &name : names)
        if (const auto object = Scene::find(name))
            return object;
    return nullptr;
}

glm::vec3 middleOf(const Transform &place) {
    // The world position of a rectangle is that of its pivot, which need not be its middle.
    return place.isRect() ? place.toWorld(glm::vec3(place.rect().centre(), 0)) : place.worldPosition();
}

} // namespace

ScreenPosition::ScreenPosition(const Ref<SceneObject> &object)
    : _transform(object), _raw(object ? middleOf(object->transform()) : glm::vec3(0)), _useDefault(!object) {}

// A leading bracket marks a list; other text is one whole name. A search without a result passes
// null on, which selects the default.
ScreenPosition::ScreenPosition(std::string_view names)
    : ScreenPosition(names.starts_with('[') ? firstOnScreen(namesIn(names)) : Scene::find(names)) {}

ScreenPosition ScreenPosition::Create(const Value &place, const Camera *, const Camera *outputSpace) {
    // Returned before the output camera is set, so a finished position keeps its own.
    if (const auto *known = place.as<ScreenPosition>())
        return *known;
    ScreenPosition made = from(place);
    made._targetCam = outputSpace;
    return made;
}

ScreenPosition ScreenPosition::from(const Value &place) {
    if (place.isText())
        return std::string_view(place.text());
    if (const auto *point = place.as<glm::vec3>())
        return *point;
    if (const auto part = place.object().as<Component>())
        return part;
    return place.object().as<SceneObject>();
}

std::vector<std::string> &ScreenPosition::DefaultFallbackLocation() {
    // An empty list counts as read too, since the optional then holds a value. Callers get the
    // stored list itself, so their changes last.
    if (!*fallback)
        *fallback = namesIn(Helpers::settingString("atob_recevier_default"));
    return **fallback;
}

glm::vec3 ScreenPosition::position() const {
    return Helpers::PositionCameraRelative(point(), _targetCam != nullptr);
}

glm::vec3 ScreenPosition::point() const {
    if (_useDefault) {
        const auto receiver = firstOnScreen(DefaultFallbackLocation());
        return receiver ? receiver->transform().worldPosition() : glm::vec3(0);
    }
    // Each query refreshes the stored point, which is the answer once the object has gone; that is
    // why `_raw` is mutable.
    if (_transform)
        _raw = middleOf(_transform->transform());
    return _raw;
}
