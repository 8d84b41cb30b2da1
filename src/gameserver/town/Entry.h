#pragma once

#include "engine/value/ValueMap.h"
#include "gameserver/town/Schedule.h"

namespace gameserver {

class Command;
class Row;

// A player's part in a run: a score, and a seat in a room. In a club event it is that of the player's club. The game
// calls it a join. Scoring joins the run, so no points are lost while the game hasn't asked yet.
//
//     Entry(command, command.running(EventType::Puzzle)).add(25);
class Entry {
public:
    Entry(const Command &command, const Run &run); // of the player who sent the command
    Entry(const Command &command, const Run &run, std::int64_t player);

    const Command &command;
    const Run run;
    const engine::Value type; // the run's row of "events"
    const bool isOfClub;
    const std::int64_t entrant; // the id of the player or the club; 0 for a player who lacks the club

    bool exists() const;
    std::int64_t score() const;
    // Rooms count from 1. Before joining, the room that has the next seat.
    std::int64_t room() const;
    // How many of a room's seats the neighbours take; empty when all entrants share one room.
    std::optional<std::int64_t> seatsOfNeighbours() const;
    engine::Value league() const; // a row of "event_leagues", if the type has one

    // These do nothing for a player who lacks the club.
    void join() const;
    void setScore(std::int64_t score) const;
    void add(std::int64_t points) const { setScore(score() + points); }

    // As the game reads a join.
    engine::ValueMap describe() const;

private:
    Row &_row;
};

} // namespace gameserver
