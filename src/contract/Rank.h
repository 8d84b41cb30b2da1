#pragma once

// The ranks of cards that have a name; those from 2 to 10 are their numbers.
namespace Rank {

inline constexpr int None = -1;
inline constexpr int Wild = 0; // in a layout: still to be taken from the deck
inline constexpr int Ace = 1;
inline constexpr int King = 13;

// One up or down, round the corner from the King to the Ace and back.
constexpr int step(int rank, int by) {
    return rank + by > King ? Ace : rank + by < Ace ? King : rank + by;
}

// The rule of the game: a table card goes on a rank next to its own, and on a wild card.
constexpr bool goesOn(int rank, int top) {
    return top == Wild || (top != None && (rank == step(top, +1) || rank == step(top, -1)));
}

} // namespace Rank
