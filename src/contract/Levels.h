#pragma once

#include <string>

namespace engine {
class ValueList;
class ValueMap;
} // namespace engine

inline constexpr int unsavedLevel = -1; // the id of a level that the server doesn't have yet, or of none

// Tells whether two designers have the same row of "levels" before them.
std::string versionOfLevel(const engine::ValueMap &level);

// Why the rounds of a layout can't be read; empty when they can. One without cards is only unfinished work.
std::string mistakeOfRounds(const engine::ValueList &rounds);
