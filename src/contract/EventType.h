#pragma once

// The ids of the kinds of live events: the rows of "events".
namespace EventType {

enum Id : int {
    Any = 0,
    ClubCollection = 1,
    SoloTournament = 2,
    GlobalGoal = 3, // of all players
    Puzzle = 4,
    DoublePoints = 6,
    PlayerCollection = 7,
    LobbyTheme = 14,
    SeasonalCalendar = 15,
    Rescue = 16, // missions that come in stages
};

} // namespace EventType
