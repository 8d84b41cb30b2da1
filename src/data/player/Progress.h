#pragma once

// The ids of the rows of "feature_unlocks".
namespace Feature {

inline constexpr int Streaks = 1;
inline constexpr int StreakRewards = 2;
inline constexpr int Chests = 6;
inline constexpr int Leaderboards = 12;
inline constexpr int Clubs = 13;
inline constexpr int BuyingPocketCards = 15;
inline constexpr int PowerupBar = 16;
inline constexpr int LobbyClub = 24;
inline constexpr int Missions = 25;
inline constexpr int Puzzles = 26;

} // namespace Feature

// How far the signed-in player has come.
namespace Helpers {

int GamesWon();
// A feature without a row is open.
bool FeatureIsUnlocked(int feature);

} // namespace Helpers
