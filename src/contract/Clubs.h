#pragma once

// Who may join a club.
namespace JoinRule {

enum Rule : int { Open, ByPasscode, Closed };

} // namespace JoinRule

// One for each suit, with ids from 1. They grow from the Ace to the King.
inline constexpr int clubStacks = 4;
