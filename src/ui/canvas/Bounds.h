#pragma once

#include "engine/object/SceneObject.h"

#include <array>
#include <optional>

// A box along the axes, in pixels unless it was brought into an object's own units.
struct Box {
    glm::vec3 centre{0};
    glm::vec3 extents{0}; // half its size
};

struct Plane {
    glm::vec3 normal{0, 0, 1};
    glm::vec3 point{0};
};

namespace Helpers {

// What is drawn, or what takes taps: the engine's only colliders, in two dimensions and in three.
enum class BoundingMethod { Mesh, Collider, Collider2D };

// The box around all that the method finds on the objects; the zero box when it finds nothing.
Box Bounds(const std::vector<engine::Ref<engine::SceneObject>> &objects, BoundingMethod method, bool includingChildren);
Box Bounds(const engine::Ref<engine::SceneObject> &object, BoundingMethod method, bool includingChildren);
// The box around a box on the screen, in the transform's own units.
Box InverseTransformBounds(const engine::Transform &transform, const Box &world);
// x changes first, then z, then y.
std::array<glm::vec3, 8> Corners(const Box &box);
// The point of a plane that is seen at a point of the screen; nothing when the plane is seen edge on.
std::optional<glm::vec3> ScreenToPoint(const Plane &plane, glm::vec2 screenPoint);

} // namespace Helpers
