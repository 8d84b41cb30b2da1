#pragma once

#include <string_view>

namespace Helpers {

// The seconds that the table "animations" gives to a movement. A missing row is logged and counts as half a second, so
// that the game goes on.
float animationLength(std::string_view name);

} // namespace Helpers
