#include "gameserver/people/Friends.h"

#include "engine/value/Enum.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/people/Plans.h"

#include <algorithm>
#include <array>

namespace gameserver::friends {

namespace {

constexpr std::int64_t secondsToAnswer = 20, secondsToAsk = 4;
// Neighbours ask a player who has settled in, one a day, until there were enough.
constexpr std::int64_t winsToBeAsked = 10, pauseBetweenRequests = 20 * 60 * 60, mostRequests = 12;

Row &rowOf(const Command &command, std::int64_t of, std::int64_t about) {
    return command.rows.at({"user", of, "friends", std::to_string(about)});
}

Relation stateOf(const Row &row) {
    return engine::parseEnum<Relation>(row.text("state")).value_or(Relation::None);
}

// For a request or a block of another player. Neighbours are asked by the whole town.
bool hasRoom(const Command &command, const RowPlace &place) {
    return place.id <= neighbours::highestId || (command.rows.countStored(place) < limits::rowsOfRowSet &&
                                                 command.rows.countDoneByOthers(place) < limits::rowsOfOthers);
}

void write(const Command &command, Row &row, Relation relation) {
    if (relation != Relation::None)
        row.set("state", engine::enumName(relation));
    else if (row.exists())
        command.rows.remove(row);
}

// When the player's game began. 0 without one.
std::int64_t startOfGame(Rows &rows, std::int64_t player) {
    return rows.at({"server", player, "game", ""}).number("started");
}

// What a neighbour is about to do: ask the player, or say yes to the player's request.
void plan(const Command &command, std::int64_t neighbour, bool asks) {
    const std::int64_t due = command.now + (asks ? secondsToAsk : secondsToAnswer);
    plans::make(command, plans::friendships, std::to_string(neighbour), neighbour, due)
        .set("asks", std::int64_t(asks))
        .set("game", startOfGame(command.rows, command.player));
}

// The player may have withdrawn, blocked or asked first in the meantime. At a table no request is seen; but a game that
// was killed keeps its row until the next one.
bool stillHolds(Rows &rows, std::int64_t player, const Row &plan) {
    const Row &row = rows.at({"user", player, "friends", plan.place().key});
    return plan.number("asks") ? !row.exists() && startOfGame(rows, player) == plan.number("game")
                               : row.text("state") == "Pending";
}

bool carryOut(const Command &command, const Row &plan) {
    if (!stillHolds(command.rows, command.player, plan))
        return false;
    const std::int64_t neighbour = plan.number("neighbour");
    show(command, neighbour);
    if (!plan.number("asks")) {
        relate(command, neighbour, Relation::Friend, Relation::Friend);
    } else {
        relate(command, neighbour, Relation::Asked, Relation::Pending);
        command.secret("neighbour_requests").set("time", command.now).set("neighbour", neighbour).add("c", 1);
    }
    return true;
}

void showDeliveries(const Command &command) {
    bool isFriendLost = false;
    for (Row *note : command.rows.all("server", command.player, "deliveries")) {
        Row &changed = command.row(note->text("row_set"), note->text("key"));
        if (changed.exists())
            command.rows.show(changed);
        if (changed.place().rowSet == "friends" && changed.exists())
            show(command, changed.number("userid"));
        else if (changed.place().rowSet == "friends")
            isFriendLost = true;
        command.rows.remove(*note);
    }
    if (isFriendLost)
        command.rows.refresh("user", command.player, "friends");
}

} // namespace

std::int64_t otherPlayer(const Command &command, std::string_view parameter) {
    const std::int64_t other = command.number(parameter);
    Command::require(other != command.player && command.rows.at({"user", other, "users", ""}).exists(),
                     "no such player");
    return other;
}

Relation relation(const Command &command, std::int64_t other) {
    return relation(command, command.player, other);
}

// Who was blocked by very many has no row for each.
Relation relation(const Command &command, std::int64_t of, std::int64_t to) {
    const Relation own = stateOf(rowOf(command, of, to));
    return own == Relation::None && stateOf(rowOf(command, to, of)) == Relation::Blocked ? Relation::Blockee : own;
}

bool isBlockedEitherWay(const Command &command, std::int64_t other) {
    const Relation mine = relation(command, other);
    return mine == Relation::Blocked || mine == Relation::Blockee;
}

void relate(const Command &command, std::int64_t other, Relation mine, Relation theirs) {
    write(command, rowOf(command, command.player, other), mine);
    Row &theirRow = rowOf(command, other, command.player);
    if (theirs != Relation::None && !theirRow.exists() && !hasRoom(command, theirRow.place())) {
        Command::require(theirs == Relation::Blockee, "too many ask that player");
        return;
    }
    write(command, theirRow, theirs);
    deliver(command, theirRow);
    if (theirs == Relation::Asked && other <= neighbours::highestId)
        plan(command, other, false);
}

void show(const Command &command, std::int64_t player) {
    Row &user = command.rows.at({"user", player, "users", ""});
    if (!user.exists())
        return;
    if (player <= neighbours::highestId)
        user.set("last_request", neighbours::lastSeen(command, player));
    command.rows.show(user);
}

void deliver(const Command &command, const Row &theirs) {
    const RowPlace &place = theirs.place();
    if (place.id > neighbours::highestId)
        command.rows.at({"server", place.id, "deliveries", place.rowSet + "|" + place.key})
            .set("row_set", place.rowSet)
            .set("key", place.key);
}

void meetInLobby(const Command &command) {
    const engine::ValueMap &folk = command.tables.rows("neighbours");
    if (folk.empty() || command.row("stats", "wins").number("c") < winsToBeAsked)
        return;
    Row &last = command.secret("neighbour_requests");
    if (!last.exists())
        last.set("time", command.now);
    if (std::abs(command.now - last.number("time")) < pauseBetweenRequests || last.number("c") >= mostRequests ||
        relation(command, last.number("neighbour")) == Relation::Asked)
        return;
    std::vector<std::int64_t> ids;
    for (const auto [id, neighbour] : folk)
        ids.push_back(neighbour["id"].integer());
    const std::int64_t next = ids[std::size_t(command.player * 13 + last.number("c")) % ids.size()];
    if (relation(command, next) != Relation::None)
        return void(last.add("c", 1)); // another one's turn, next time
    plan(command, next, true);
    show(command, next);
}

void settle(const Command &command) {
    // The chat's toast shows the face, and may come before the next request.
    for (const Row *plan : command.rows.all("server", command.player, plans::friendships))
        show(command, plan->number("neighbour"));
    plans::carryOutDue(command, plans::friendships, secondsToAnswer,
                       [&](const Row &plan) { return carryOut(command, plan); });
    showDeliveries(command);
}

std::vector<News> newsBetween(Rows &rows, std::int64_t player, std::int64_t after, std::int64_t until) {
    std::vector<News> news;
    for (const Row *plan : plans::all(rows, player)) {
        if (plan->number("due") <= after || plan->number("due") > until)
            continue;
        if (plan->place().rowSet != plans::friendships)
            news.push_back({plan->number("neighbour"), "MSG"}); // the others bring a letter
        else if (plan->number("done") || stillHolds(rows, player, *plan))
            news.push_back({plan->number("neighbour"), plan->number("asks") ? "FREQ" : "FACC"});
    }
    return news;
}

std::int64_t nextNewsAfter(Rows &rows, std::int64_t player, std::int64_t moment) {
    std::int64_t next = INT64_MAX;
    for (const Row *plan : plans::all(rows, player))
        if (plan->number("due") > moment)
            next = std::min(next, plan->number("due"));
    return next;
}

} // namespace gameserver::friends
