#pragma once

// The ids of the rows of "power_ups", in the game table and in the player's row set.
namespace PowerupId {

inline constexpr int WildCard = 1;
// The id of a pocket card is its rank.
inline constexpr int FirstPocketCard = 2;
inline constexpr int LastPocketCard = 9;
inline constexpr int Undo = 10;
inline constexpr int Reveal = 11;
inline constexpr int DoublePoints = 12;
inline constexpr int ExtraCards = 13; // bought when the deck has run out
inline constexpr int Shot = 14;
inline constexpr int DoubleShot = 15;
inline constexpr int HandfulOfCards = 16; // the extra cards of the power-up bar
inline constexpr int RewardHerd = 17;
inline constexpr int EventHerd = 19;

} // namespace PowerupId
