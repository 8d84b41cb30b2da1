/*
 * Keeps a relation as two mirrored rows, one under each player, and carries its effects to the
 * other side later. Asking a neighbour leaves a request, and changing a real player's row leaves a
 * note for that player. Both wait under "server" until settle runs for the player they are filed
 * under.
 */
#include "gameserver/town/Friends.h"

#include "gameserver/commands/Command.h"
#include "gameserver/town/Neighbours.h"

#include <algorithm>
#include <array>

namespace gameserver::friends {

namespace {

// In the order of Relation, whose values serve as indexes here and are found again by position. A
// new state must go into both at the same place.
constexpr std::array<std::string_view, 6> stateNames{"", "Friend", "Pending", "Asked", "Blocked", "Blockee"};
constexpr std::int64_t neighboursThinkFor = 20; // seconds

Row &rowOf(const Command &command, std::int64_t of, std::int64_t about) {
    return command.rows.at({"user", of, "friends", std::to_string(about)});
}

// None is kept as the absence of a row, so a stored state is never empty.
void write(const Command &command, Row &row, Relation relation) {
    if (relation != Relation::None)
        row.set("state", stateNames.at(std::size_t(relation)));
    else if (row.exists())
        command.rows.remove(row);
}

void letNeighboursAnswer(const Command &command) {
    for (Row *request : command.rows.all("server", command.player, "asked_neighbours")) {
        // Also when the clock was put back since.
        if (std::abs(command.now - request->number("time")) < neighboursThinkFor)
            continue;
        const std::int64_t neighbour = request->number("neighbour");
        command.rows.remove(*request);
        // The player may have changed the relation while the neighbour was thinking. The request
        // is used up in any case, but only one that is still pending becomes a friendship.
        if (relation(command, neighbour) != Relation::Pending)
            continue;
        relate(command, neighbour, Relation::Friend, Relation::Friend);
        command.rows.show(command.rows.at({"user", neighbour, "users", ""}));
    }
}

void showDeliveries(const Command &command) {
    for (Row *note : command.rows.all("server", command.player, "deliveries")) {
        if (Row &changed = command.row(note->text("row_set"), note->text("key")); changed.exists())
            command.rows.show(changed);
        command.rows.remove(*note);
    }
}

} // namespace

std::int64_t otherPlayer(const Command &command, const char *parameter) {
    const std::int64_t other = command.number(parameter);
    Command::require(other != command.player && command.rows.at({"user", other, "users", ""}).exists(),
                     "no such player");
    return other;
}

Relation relation(const Command &command, std::int64_t other) {
    return relation(command, command.player, other);
}

Relation relation(const Command &command, std::int64_t of, std::int64_t to) {
    const auto name = std::ranges::find(stateNames, rowOf(command, of, to).text("state"));
    // A text that isn't in the list counts as None.
    return name == stateNames.end() ? Relation::None : Relation(name - stateNames.begin());
}

bool isBlockedEitherWay(const Command &command, std::int64_t other) {
    const Relation mine = relation(command, other);
    return mine == Relation::Blocked || mine == Relation::Blockee;
}

void relate(const Command &command, std::int64_t other, Relation mine, Relation theirs) {
    write(command, rowOf(command, command.player, other), mine);
    write(command, rowOf(command, other, command.player), theirs);
    // The key is the neighbour's id, so asking again replaces the request and its time starts
    // anew.
    if (theirs == Relation::Asked && other <= neighbours::highestId)
        command.secret("asked_neighbours", std::to_string(other)).set("neighbour", other).set("time", command.now);
}

void deliver(const Command &command, const Row &theirs) {
    const RowPlace &place = theirs.place();
    // Neighbours send no requests that would collect a note. The key names the changed row, so
    // several changes before the next request leave one note.
    if (place.id > neighbours::highestId)
        command.rows.at({"server", place.id, "deliveries", place.rowSet + "|" + place.key})
            .set("row_set", place.rowSet)
            .set("key", place.key);
}

void settle(const Command &command) {
    letNeighboursAnswer(command);
    showDeliveries(command);
}

} // namespace gameserver::friends
