/*
 * Measures objects on the screen and converts boxes and points between spaces. The box around
 * objects grows corner by corner in world space, and can then be brought into a transform's own
 * units.
 */
#include "ui/canvas/Bounds.h"

#include "engine/draw/Graphic.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <limits>

using namespace engine;

Box Helpers::Bounds(const std::vector<Ref<SceneObject>> &objects, BoundingMethod method, bool includingChildren) {
    // Starts inside out, so that the first corner sets both ends. If nothing is included, min
    // stays above max, which is how the zero box is chosen at the end.
    glm::vec3 min(std::numeric_limits<float>::infinity());
    glm::vec3 max = -min;
    const auto include = [&](Graphic &graphic) {
        const bool drawn = method == BoundingMethod::Mesh;
        if (drawn ? graphic.mesh().vertices.empty() : !graphic.takesTaps())
            return;
        const Transform &place = graphic.object().transform();
        const Rect area = drawn ? graphic.mesh().bounds : place.rect();
        for (const glm::vec3 corner : Corners({glm::vec3(area.centre(), 0), glm::vec3(area.size() / 2.0f, 0)})) {
            min = glm::min(min, place.toWorld(corner));
            max = glm::max(max, place.toWorld(corner));
        }
    };
    for (const Ref<SceneObject> &object : objects)
        if (object)
            for (const auto &graphic :
                 includingChildren ? object->componentsBelow<Graphic>() : object->components<Graphic>())
                include(*graphic);
    return min.x > max.x ? Box() : Box{(min + max) / 2.0f, (max - min) / 2.0f};
}

Box Helpers::Bounds(const Ref<SceneObject> &object, BoundingMethod method, bool includingChildren) {
    return Bounds(std::vector{object}, method, includingChildren);
}

Box Helpers::InverseTransformBounds(const Transform &transform, const Box &world) {
    Box local{transform.toLocal(world.centre)};
    for (const int axis : {0, 1, 2}) {
        glm::vec3 half(0);
        half[axis] = world.extents[axis];
        // Each half axis is turned on its own and its absolute parts are added: extents of (1, 1,
        // 0) under a turn of 45 degrees become about (1.41, 1.41, 0).
        local.extents += glm::abs(transform.directionToLocal(half));
    }
    return local;
}

std::array<glm::vec3, 8> Helpers::Corners(const Box &box) {
    std::array<glm::vec3, 8> corners;
    for (std::size_t i = 0; i < corners.size(); ++i)
        corners[i] = box.centre + box.extents * glm::vec3(i & 1 ? 1 : -1, i & 4 ? 1 : -1, i & 2 ? 1 : -1);
    return corners;
}

std::optional<glm::vec3> Helpers::ScreenToPoint(const Plane &plane, glm::vec2 screenPoint) {
    if (plane.normal.z == 0)
        return std::nullopt;
    // Solves the plane's equation for z at this x and y. A plane facing z through z = 5 gives 5
    // everywhere.
    return glm::vec3(screenPoint, glm::dot(plane.normal, plane.point - glm::vec3(screenPoint, 0)) / plane.normal.z);
}
