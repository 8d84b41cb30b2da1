#pragma once

#include "gameserver/commands/Command.h"

namespace gameserver {

// What the server counts for the goals of missions and achievements: keys of the player's "stats". Each also stands in
// newPlayer.json, which keeps it out of the client's reach, and in items.tsv, which names it for the tables.
namespace Statistic {
constexpr std::string_view Games = "games_finished";
constexpr std::string_view Points = "points_scored";
constexpr std::string_view CoinsFound = "coins_brought_home";
constexpr std::string_view Stampedes = "stampede_wins";
constexpr std::string_view GalleryPrizes = "gallery_prizes";
constexpr std::string_view PowerUps = "power_ups_played";
constexpr std::string_view Wilds = "wilds_played";
constexpr std::string_view Pockets = "pockets_played";
constexpr std::string_view TimePrizes = "time_prizes";
constexpr std::string_view MissionsDone = "missions_done";
constexpr std::string_view BestStreak = "win_streak_best";
constexpr std::string_view DaysInARow = "streak_best";
constexpr std::string_view ClubCardsDrawn = "cards_drawn";
constexpr std::string_view ClubItems = "items_collected";
constexpr std::string_view ClubCollections = "collections";
} // namespace Statistic

// A statistic never falls.
inline void count(const Command &command, std::string_view statistic, std::int64_t amount = 1) {
    if (amount > 0)
        command.row("stats", statistic).add("c", amount);
}

inline void keepBest(const Command &command, std::string_view statistic, std::int64_t value) {
    count(command, statistic, value - command.row("stats", statistic).number("c"));
}

} // namespace gameserver
