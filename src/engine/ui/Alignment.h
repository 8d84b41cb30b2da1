#pragma once

#include <glm/vec2.hpp>

namespace engine {

// Where content lies in the room that it has.
enum class Alignment { topLeft, top, topRight, left, centre, right, bottomLeft, bottom, bottomRight };

// The part of the spare room that lies left of the content, and the part above it.
constexpr glm::vec2 roomBefore(Alignment alignment) {
    const int place = int(alignment);
    return {float(place % 3) / 2, float(place / 3) / 2};
}

} // namespace engine
