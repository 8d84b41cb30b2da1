// What players see of one another: the player card and the picture on it.
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/Avatars.h"
#include "gameserver/people/Club.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/people/NetworkFriends.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/town/Tournament.h"

#include <algorithm>

namespace gameserver {

using engine::Value;
using engine::ValueMap;

namespace {

// The statistics of the card; the others are nobody else's business.
constexpr std::string_view cardStatistics[] = {
    Statistic::DaysInARow,      "wins", Statistic::BestStreak, Statistic::ClubCardsDrawn, Statistic::ClubItems,
    Statistic::ClubCollections,
};

Row &showPlayer(const Command &command, std::int64_t player) {
    Row &user = command.rows.at({"user", player, "users", ""});
    Command::require(user.exists(), "no such player");
    friends::show(command, player);
    return user;
}

// A row that the game gets and the server doesn't keep.
void showMadeUp(const Command &command, std::int64_t player, const std::string &rowSet, const std::string &key,
                const ValueMap &columns) {
    const ValueMap meta{{"object", "user"}, {"object_id", std::to_string(player)}, {"row_set", rowSet}, {"key", key}};
    command.rows.instruct(std::to_string(player) + " " + rowSet + " " + key,
                          {{"0", "update"}, {"meta", meta}, {"data", columns}});
}

void showRecordOfNeighbour(const Command &command, std::int64_t id, const Row &user) {
    constexpr std::int64_t levelsOfCardBack = 8;
    const std::int64_t level = user.number("level");
    for (const std::string_view key : cardStatistics)
        showMadeUp(command, id, "stats", std::string(key),
                   {{"stat", key}, {"c", neighbours::statistic(command, id, key)}});
    for (const auto [key, cardBack] : command.tables.rows("card_backs"))
        if (const std::int64_t type = cardBack["id"].integer();
            (type - 1) * levelsOfCardBack <= level || type == user.number("card_back"))
            showMadeUp(command, id, "card_backs", std::string(key), {{"type", type}, {"owned", 1}});
}

void showRecord(const Command &command, std::int64_t player) {
    for (const std::string_view key : cardStatistics)
        if (Row &row = command.rows.at({"user", player, "stats", std::string(key)}); row.exists())
            command.rows.show(row);
    for (const char *rowSet : {"trophies", "card_backs"})
        for (Row *row : command.rows.all("user", player, rowSet))
            command.rows.show(*row);
}

void showCard(Command &command) {
    const std::int64_t id = command.number("userId");
    const std::int64_t player = command.number("isFacebook") ? networkFriends::playerOf(command, id) : id;
    const Row &user = showPlayer(command, player);
    if (player <= neighbours::highestId)
        showRecordOfNeighbour(command, player, user);
    else
        showRecord(command, player);
    if (const Club club = Club::of(command, player); club.id != 0)
        command.rows.show(club.info());
    command.answer("userid", std::to_string(player));
    command.answer("event", tournament::standingOf(command, player));
}

void fetchObject(Command &command) {
    Command::require(command.text("type") == "user", "no such kind of object");
    showPlayer(command, command.number("id"));
}

} // namespace

static const Handlers handlers{
    {"GetPlayerCard", showCard, Effect::Reads},
    {"FetchObject", fetchObject},
    {"AvatarUpload", [](Command &command) { avatars::keep(command, command.text("avatar")); }},
};

} // namespace gameserver
