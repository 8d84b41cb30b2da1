#pragma once

// The ids of the kinds of live events.
namespace EventType {

inline constexpr int ClubCollection = 1;
inline constexpr int SoloTournament = 2;
inline constexpr int Puzzle = 4;
inline constexpr int DoublePoints = 6;
inline constexpr int PlayerCollection = 7;
inline constexpr int LobbyTheme = 14;
inline constexpr int SeasonalCalendar = 15;
inline constexpr int Rescue = 16;

} // namespace EventType
