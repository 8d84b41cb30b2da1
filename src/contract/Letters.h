#pragma once

// The ids of the rows of "message_folders", into which the inbox is divided.
namespace LetterFolder {

enum Id : int { All = -1, Letters = 1, Results = 2 };

} // namespace LetterFolder

// The ids of the rows of "message_templates", which hold what the town writes.
namespace LetterText {

enum Id : int {
    TournamentResult = 1,
    Place = 2,
    LevelGift = 3,
    Collection = 201,
    GlobalGoal = 202,
    Puzzle = 300,
    SeasonOver = 400,
    TrackRewards = 500,
    MissionLeft = 600,
    GivenPiece = 700,
    GivenClubItem = 701,
    NeighbourAnswer = 950, // the first of several
};

} // namespace LetterText

inline constexpr int longestLetter = 500; // characters; the server cuts a longer one
