#pragma once

#include "gameserver/town/Schedule.h"

namespace gameserver {

class Tables;

// What goes on in town, at any time: the table "calendar", read against the clock. It keeps nothing and is the same for
// all players. Times are seconds since 1970.
//
//     const Run puzzle = command.running(EventType::Puzzle);           // or refuses
//     if (const auto run = command.calendar.running(EventType::Puzzle, command.now))
class Calendar {
public:
    explicit Calendar(const Tables &tables);

    // In the order of the table. Of several runs of one type, the first.
    std::vector<Run> running(std::int64_t time) const;
    std::optional<Run> running(EventType type, std::int64_t time) const;
    // The next run of each row.
    std::vector<Run> coming(std::int64_t time) const;
    // The last run of that type that starts at that time or before; it may be over.
    std::optional<Run> latest(EventType type, std::int64_t time) const;
    // Past, running or still to come.
    std::optional<Run> find(std::int64_t runId) const;

private:
    std::vector<Schedule> _schedules;
};

} // namespace gameserver
