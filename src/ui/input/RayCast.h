#pragma once

#include "engine/object/Ref.h"

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <vector>

namespace engine {
class SceneObject;
}

// Finds the objects of the world behind a point of the screen: those that take taps, such as a `HitArea`, and lie on no
// canvas. The view looks straight along z, and a mask has a bit for each `ObjectLayer`.
namespace RayCast {

inline constexpr int everyLayer = -1;

struct Hit {
    engine::Ref<engine::SceneObject> object;
    glm::vec3 point{0};

    explicit operator bool() const { return object.exists(); }
};

std::vector<Hit> All(glm::vec2 screenPoint, int layerMask = everyLayer); // the nearest first
// The nearest, if it is no further away than the reach; otherwise no object and the zero point.
Hit First(glm::vec2 screenPoint, int layerMask, float reach = 10000);

} // namespace RayCast
