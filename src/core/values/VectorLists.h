#pragma once

#include "engine/value/ValueList.h"

#include <glm/gtc/quaternion.hpp>

// Vectors as the lists that game data and the server's answers hold: x, y, z, w. A list that is too short, or has
// something other than numbers, throws engine::convert::Failure.
namespace Helpers {

engine::ValueList vector2toList(glm::vec2 vector);
engine::ValueList vector3toList(glm::vec3 vector);
engine::ValueList vector4toList(glm::vec4 vector);
engine::ValueList quaternionToList(glm::quat rotation);

glm::vec2 listToVector2(const engine::ValueList &list);
glm::vec3 listToVector3(const engine::ValueList &list);
glm::vec4 listToVector4(const engine::ValueList &list);
glm::quat listToQuaternion(const engine::ValueList &list);

} // namespace Helpers
