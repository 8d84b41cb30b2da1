#pragma once

#include <cstdint>

// Who may join a club.
namespace JoinRule {

enum Rule : int { Open, ByPasscode, Closed };

} // namespace JoinRule

inline constexpr std::int64_t lowestClubRank = 1; // the first row of "alliance_ranks"

// The stacks of the weekly event: one for each suit, with ids from 1. Each grows from the Ace to the King.
inline constexpr int clubStacks = 4;
