#pragma once

// The rows of the table "ad_placements" that the game knows by their number.
namespace AdPlacementId {

inline constexpr int DoublePoints = 10; // after a win
inline constexpr int SavePoints = 11;   // after a loss
inline constexpr int Shop = 12;
inline constexpr int Interstitial = 13; // between games

} // namespace AdPlacementId
