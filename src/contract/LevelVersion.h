#pragma once

#include <string>

namespace engine {
class ValueMap;
}

inline constexpr int unsavedLevel = -1; // the id of a level that the server doesn't have yet, or of none

// Tells whether two designers have the same row of "levels" before them.
std::string versionOfLevel(const engine::ValueMap &level);
