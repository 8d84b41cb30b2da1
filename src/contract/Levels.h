#pragma once

#include <string>
#include <vector>

namespace engine {
class Value;
class ValueList;
class ValueMap;
} // namespace engine
enum class Trap;

inline constexpr int unsavedLevel = -1; // the id of a level that the server doesn't have yet, or of none

// Tells whether two designers have the same row of "levels" before them.
std::string versionOfLevel(const engine::ValueMap &level);

// Why the rounds of a layout can't be read; empty when they can. One without cards is only unfinished work.
std::string mistakeOfRounds(const engine::ValueList &rounds);

// The cards of a round, the lowest first. Of those with the same "z", the one that is written later lies on top.
std::vector<engine::Value> cardsFromBelow(const engine::Value &round);

bool hasTrap(const engine::Value &round, Trap trap);

// Whether a key lies below a lock, whatever lies between them: locks open only after the last key, so the round has no
// end.
bool hasLockAboveKey(const engine::Value &round);
