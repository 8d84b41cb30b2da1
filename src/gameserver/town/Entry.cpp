/*
 * Ties a run to the one row that keeps its score and room. The constructor settles whose row that
 * is, the player's or, for a type whose "object" is "alliance", the club's, and all reads and
 * writes then go there. Writing a score joins first, so the room is chosen once and stays.
 */
#include "gameserver/town/Entry.h"

#include "gameserver/commands/Command.h"
#include "gameserver/people/Club.h"

#include <algorithm>

namespace gameserver {

Entry::Entry(const Command &command, const Run &run) : Entry(command, run, command.player) {}

Entry::Entry(const Command &command, const Run &run, std::int64_t player)
    : command(command),
      run(run),
      type(command.tables.rows("events")[keyOf(run.type)]),
      isOfClub(type["object"].text() == "alliance"),
      entrant(isOfClub ? Club::payingAt(command, player, run.end).id : player),
      _row(command.rows.at({"run", run.id, "entries", std::to_string(entrant)})) {}

bool Entry::exists() const {
    return _row.exists();
}

std::int64_t Entry::score() const {
    return _row.number("score");
}

std::int64_t Entry::room() const {
    if (exists())
        return _row.number("room");
    const auto taken = seatsOfNeighbours();
    // With a "room_size" of 20 the neighbours take 15 seats and 5 are left: a stored count of 4
    // still gives room 1, a count of 5 gives room 2. The divisor is at least 1, as three quarters
    // are rounded down.
    return taken ? 1 + command.rows.countStored(_row.place()) / (type["room_size"].integer() - *taken) : 1;
}

std::optional<std::int64_t> Entry::seatsOfNeighbours() const {
    const std::int64_t seats = type["room_size"].integer();
    return seats > 0 && !isOfClub ? std::optional(seats * 3 / 4) : std::nullopt;
}

engine::Value Entry::league() const {
    for (const auto [id, league] : command.tables.rows("event_leagues"))
        if (EventType(league["event_id"].integer()) == run.type)
            return league;
    return {};
}

void Entry::join() const {
    if (entrant && !exists())
        _row.set("room", room()).set("score", 0);
}

void Entry::setScore(std::int64_t score) const {
    join();
    // After joining, a row is lacking only when the entrant is 0.
    if (exists())
        _row.set("score", std::max<std::int64_t>(score, 0));
}

engine::ValueMap Entry::describe() const {
    return {{"event_id", run.id}, {"score", score()}, {"league", league()["id"].integer()}, {"room", room()}};
}

} // namespace gameserver
