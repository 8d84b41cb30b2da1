/*
 * Converts between glm vectors and lists of numbers in the order x, y, z, w. Reading goes through
 * vectorOf, which checks the length before it touches an element; quaternions take the way over a
 * four-part vector.
 */
#include "core/values/VectorLists.h"

#include "engine/value/Convert.h"

using namespace engine;

template <class Vector> static Vector vectorOf(const ValueList &list) {
    Vector vector;
    // The vector type sets how many numbers are needed; further ones in the list are ignored.
    if (list.size() < std::size_t(vector.length()))
        throw convert::Failure("the list " + convert::toText(list) + " is too short for a vector");
    for (int i = 0; i < vector.length(); ++i)
        vector[i] = convert::toFloat(list[std::size_t(i)]);
    return vector;
}

ValueList Helpers::vector2toList(glm::vec2 vector) {
    return {vector.x, vector.y};
}
ValueList Helpers::vector3toList(glm::vec3 vector) {
    return {vector.x, vector.y, vector.z};
}
ValueList Helpers::vector4toList(glm::vec4 vector) {
    return {vector.x, vector.y, vector.z, vector.w};
}
ValueList Helpers::quaternionToList(glm::quat rotation) {
    return {rotation.x, rotation.y, rotation.z, rotation.w};
}

glm::vec2 Helpers::listToVector2(const ValueList &list) {
    return vectorOf<glm::vec2>(list);
}
glm::vec3 Helpers::listToVector3(const ValueList &list) {
    return vectorOf<glm::vec3>(list);
}
glm::vec4 Helpers::listToVector4(const ValueList &list) {
    return vectorOf<glm::vec4>(list);
}
glm::quat Helpers::listToQuaternion(const ValueList &list) {
    const glm::vec4 parts = listToVector4(list);
    // The constructor takes w first while the list has it last: 0, 0, 0, 1 must become the
    // rotation that turns nothing.
    return {parts.w, parts.x, parts.y, parts.z};
}
