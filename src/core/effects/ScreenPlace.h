#pragma once

#include "engine/object/SceneObject.h"

namespace Helpers {

// Where things in front show what lies at a point further back. One picture shows all layers, so only the depth can
// differ.
inline glm::vec3 PositionCameraRelative(glm::vec3 position, bool atZero) {
    return {position.x, position.y, atZero ? 0 : position.z};
}

// The height of a rectangle on the screen, in pixels.
inline float getRelativeHeight(const engine::SceneObject &object) {
    const auto corners = object.transform().worldCorners();
    return corners[2].y - corners[0].y;
}

} // namespace Helpers
