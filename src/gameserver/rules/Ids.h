#pragma once

#include <string>
#include <type_traits>

namespace gameserver {

// The rows of game tables that the server's rules know by their ids. The game has the same numbers.

enum class Currency {
    Gems = 1,
    Coins = 2,
    Experience = 3,
    EventTokens = 4,
    TournamentPoints = 5,
    PuzzlePieces = 7,
    ClubDraws = 9,
    PocketRefills = 10,
    CommonPacks = 11,
    RarePacks = 12,
    EpicPacks = 13,
    Packs = 14,
};

// The id of a pocket card is its rank.
enum class PowerupId {
    Wild = 1,
    LowestPocket = 2,
    HighestPocket = 9,
    Undo = 10,
    ExtraCards = 13,
    RewardHerd = 17,
    EventRewardHerd = 19,
};

enum class Rarity { Any = 0, Common = 1, Rare = 2, Epic = 3 };

enum class EventType {
    Any = 0,
    ClubCollection = 1,
    SoloTournament = 2,
    GlobalGoal = 3,
    Puzzle = 4,
    DoublePoints = 6,
    PlayerCollection = 7,
    LobbyTheme = 14,
    SeasonalCalendar = 15,
    StagedMissions = 16,
};

enum class LetterFolder { Letters = 1, Results = 2 };

// The rows of "message_templates".
enum class LetterText {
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
    NeighbourAnswer = 950
};

enum class AdPlacement { DoublePoints = 10 };

// The key of the row, in the game table and among the player's rows.
template <class Id>
requires std::is_enum_v<Id> std::string keyOf(Id id) {
    return std::to_string(int(id));
}

} // namespace gameserver
