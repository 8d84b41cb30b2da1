#pragma once

#include "engine/object/SceneObject.h"

namespace Helpers {

// The same point of the screen for something on another layer, at the depth 0 if that is wanted.
inline glm::vec3 PositionCameraRelative(glm::vec3 position, bool atZero) {
    return {position.x, position.y, atZero ? 0 : position.z};
}

// The height of a rectangle on the screen, in pixels.
inline float getRelativeHeight(const engine::SceneObject &object) {
    const auto corners = object.transform().worldCorners();
    return corners[2].y - corners[0].y;
}

} // namespace Helpers
