#pragma once

#include <glm/vec2.hpp>

namespace engine {

// Where content lies in the room that it has.
enum class Alignment { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };

// The part of the spare room that lies left of the content, and the part above it.
constexpr glm::vec2 roomBefore(Alignment alignment) {
    const int place = int(alignment);
    return {float(place % 3) / 2, float(place / 3) / 2};
}

} // namespace engine
