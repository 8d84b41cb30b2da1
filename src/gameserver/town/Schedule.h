#pragma once

#include "engine/value/ValueMap.h"
#include "gameserver/rules/Ids.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace gameserver {

// Seconds since 1970 of "2027-03-01" or "2027-03-01T17:00", in UTC. Throws std::invalid_argument for any other text.
std::int64_t readMoment(const std::string &text);

// One time that a recurring event takes place, such as today's tournament. The game calls it an event.
struct Run {
    std::int64_t id = 0; // no other run ever has it
    EventType type = EventType::Any;
    std::int64_t subtype = 0;
    std::int64_t theme = 0;
    std::int64_t start = 0;
    std::int64_t end = 0; // the first second after it

    bool isOn(std::int64_t time) const { return start <= time && time < end; }
};

// One row of the table "calendar": an event that comes back for ever. Its runs are numbered from 0.
class Schedule {
public:
    // Throws std::invalid_argument for a row with a mistake.
    explicit Schedule(const engine::ValueMap &row);

    EventType type() const { return _type; }

    // The last run that starts at that time or before; it may be over. Empty before the first.
    std::optional<Run> latest(std::int64_t time) const;
    // The first run that starts after that time.
    Run next(std::int64_t time) const { return run(numberAt(time) + 1); }
    // Empty when that is no run of this schedule.
    std::optional<Run> find(std::int64_t runId) const;

private:
    // A length of time, in one unit or the other: months differ in their seconds.
    struct Period {
        std::int64_t months = 0;
        std::int64_t seconds = 0;

        static Period read(std::string_view text);
        std::int64_t after(std::int64_t time, std::int64_t times = 1) const;
        std::int64_t longest() const; // in seconds
    };

    std::int64_t numberAt(std::int64_t time) const; // of the latest run; -1 before the first
    Run run(std::int64_t number) const;

    std::int64_t _id;
    EventType _type;
    std::vector<std::int64_t> _subtypes; // the runs take them in turns
    std::vector<std::int64_t> _themes;
    std::int64_t _from;
    Period _every;
    Period _lasts;
};

} // namespace gameserver
