/*
 * Computes the runs of a recurring row from its first moment, its interval and its length, without
 * storing any of them. The constructor parses and checks the cells; after that a time leads to a
 * run's number, and the number to its start, end, id and turn. An id can be split again into
 * number and schedule, which is how a run is found later.
 */
#include "gameserver/town/Schedule.h"

#include "engine/value/Convert.h"
#include "engine/value/TabSeparated.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <stdexcept>

namespace gameserver {

using engine::convert::parseInteger;
using engine::convert::toText;
namespace chrono = std::chrono;

namespace {

// The id of a run ends with the three digits of its schedule's.
constexpr std::int64_t schedules = 1000;
constexpr std::int64_t hour = 60 * 60, day = 24 * hour;

[[noreturn]] void mistake(std::string_view text, std::string_view expected) {
    throw std::invalid_argument("\"" + std::string(text) + "\" is no " + std::string(expected));
}

// "3, 1, 2". An empty cell is 0.
std::vector<std::int64_t> readTurns(const std::string &text) {
    if (text.empty())
        return {0};
    std::vector<std::int64_t> turns;
    for (const std::string_view word : engine::tsv::split(text, ", ")) {
        const auto id = parseInteger(word);
        if (!id)
            mistake(text, "list of ids such as 3, 1, 2");
        turns.push_back(*id);
    }
    return turns;
}

} // namespace

std::int64_t readMoment(const std::string &text) {
    const std::string whole = text.find('T') == text.npos ? text + "T00:00" : text;
    unsigned year = 0, month = 0, dayOfMonth = 0, hours = 0, minutes = 0;
    char more = 0;
    // The last %c is there to catch surplus text: a sixth value read means that something follows
    // the minutes, so only exactly five will do.
    const int read =
        std::sscanf(whole.c_str(), "%4u-%2u-%2uT%2u:%2u%c", &year, &month, &dayOfMonth, &hours, &minutes, &more);
    const auto date = chrono::year(int(year)) / chrono::month(month) / chrono::day(dayOfMonth);
    if (read != 5 || !date.ok() || hours > 23 || minutes > 59)
        mistake(text, "moment such as 2027-03-01 or 2027-03-01T17:00");
    return chrono::sys_days(date).time_since_epoch().count() * day + hours * hour + minutes * 60;
}

Schedule::Period Schedule::Period::read(std::string_view text) {
    // Without a space the unit becomes empty and matches nothing. Otherwise it keeps its space and
    // loses a final "s": "3 days" gives 3 and " day".
    const std::size_t space = std::min(text.find(' '), text.size());
    const std::int64_t count = parseInteger(text.substr(0, space)).value_or(0);
    const std::string_view unit = text.substr(space, text.size() - space - text.ends_with('s'));
    for (const auto &[name, one] : {std::pair{" hour", Period{0, hour}},
                                    {" day", Period{0, day}},
                                    {" week", Period{0, 7 * day}},
                                    {" month", Period{1, 0}},
                                    {" year", Period{12, 0}}})
        if (unit == name && count > 0 && count < 1000)
            return {count * one.months, count * one.seconds};
    mistake(text, "length of time such as 4 hours, 3 days, 2 weeks, 1 month or 1 year");
}

std::int64_t Schedule::Period::after(std::int64_t time, std::int64_t times) const {
    const auto midnight = chrono::floor<chrono::days>(chrono::sys_seconds(chrono::seconds(time)));
    // Months keep the day of the month, and a day that the month lacks runs over into the next: 31
    // January 2027 plus one month is 3 March. The time of day is kept, as only whole days are
    // added.
    const chrono::sys_days later(chrono::year_month_day(midnight) + chrono::months(months * times));
    return time + (later - midnight).count() * day + seconds * times;
}

std::int64_t Schedule::Period::longest() const {
    return seconds + months * 31 * day;
}

Schedule::Schedule(const engine::ValueMap &row)
    : _id(row["id"].integer()),
      _type(EventType(row["type"].integer())),
      _subtypes(readTurns(toText(row["subtype"]))),
      _themes(readTurns(toText(row["theme"]))),
      _from(readMoment(toText(row["from"]))),
      _every(Period::read(toText(row["every"]))),
      _lasts(Period::read(toText(row["lasts"]))) {
    if (_id < 1 || _id >= schedules)
        mistake(toText(row["id"]), "id from 1 to 999");
    // Months count as 31 days here, so "31 days" passes for "1 month"; run() cuts such a run short
    // where the month is shorter.
    if (_lasts.longest() > _every.longest())
        throw std::invalid_argument("a run must be over when the next one starts");
}

std::int64_t Schedule::numberAt(std::int64_t time) const {
    if (time < _from)
        return -1;
    // Dividing by the longest interval can give too low a number but not too high a one, so
    // counting up is enough. Monthly from 1 January 2027, the time 1 January 2028 is 365 days on:
    // 365 / 31 gives 11, and the loop makes it 12.
    std::int64_t number = (time - _from) / _every.longest();
    while (_every.after(_from, number + 1) <= time)
        ++number;
    return number;
}

Run Schedule::run(std::int64_t number) const {
    // Each start is counted from the first moment, not from the run before, so short months don't
    // shift later ones. Run 12 of schedule 7 has the id 12007, and run 4 with the turns "3, 1, 2"
    // takes 1. The number must not be negative, or the turns would go wrong.
    const std::int64_t start = _every.after(_from, number);
    return {.id = number * schedules + _id,
            .type = _type,
            .subtype = _subtypes[std::size_t(number) % _subtypes.size()],
            .theme = _themes[std::size_t(number) % _themes.size()],
            .start = start,
            .end = std::min(_lasts.after(start), _every.after(_from, number + 1))};
}

std::optional<Run> Schedule::latest(std::int64_t time) const {
    const std::int64_t number = numberAt(time);
    return number < 0 ? std::nullopt : std::optional(run(number));
}

std::optional<Run> Schedule::find(std::int64_t runId) const {
    constexpr std::int64_t thousandYears =
        1000 * 366 * day; // dates don't reach as far as the ids that a client can ask for
    const std::int64_t number = runId / schedules;
    // As _id is at least 1, this also turns away 0 and negative ids. The run found may still lie
    // in the future.
    if (runId % schedules != _id || number > thousandYears / _every.longest())
        return {};
    return run(number);
}

} // namespace gameserver
