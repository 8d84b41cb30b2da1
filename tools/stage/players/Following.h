#pragma once

#include <glm/vec2.hpp>
#include <optional>

namespace stage {

// Where a tutorial wants the next tap: anywhere once a line can be read, or a little beyond the tip of an arrow that
// has arrived. In the engine's pixels, with y up.
std::optional<glm::vec2> guidedPoint();

} // namespace stage
