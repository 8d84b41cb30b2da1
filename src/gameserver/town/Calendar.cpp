/*
 * Answers questions about event runs by asking one schedule per row of the table; the schedules
 * are built in the constructor, and the queries walk them in table order without changing them.
 */
#include "gameserver/town/Calendar.h"

#include "gameserver/rules/Tables.h"

namespace gameserver {

Calendar::Calendar(const Tables &tables) {
    for (const auto [id, row] : tables.rows("calendar"))
        _schedules.emplace_back(row.map());
}

std::vector<Run> Calendar::running(std::int64_t time) const {
    std::vector<Run> runs;
    // A row gives at most one run here: its latest one, if that is still on.
    for (const Schedule &schedule : _schedules)
        if (const auto run = schedule.latest(time); run && run->isOn(time))
            runs.push_back(*run);
    return runs;
}

std::optional<Run> Calendar::running(EventType type, std::int64_t time) const {
    for (const Run &run : running(time))
        if (run.type == type)
            return run;
    return {};
}

std::vector<Run> Calendar::coming(std::int64_t time) const {
    std::vector<Run> runs;
    for (const Schedule &schedule : _schedules)
        runs.push_back(schedule.next(time));
    return runs;
}

std::optional<Run> Calendar::latest(EventType type, std::int64_t time) const {
    std::optional<Run> last;
    // Latest starts of 100 and 300 give the run at 300; on equal starts the earlier row stays,
    // since only a later start replaces it.
    for (const Schedule &schedule : _schedules)
        if (const auto run = schedule.latest(time); run && run->type == type && (!last || run->start > last->start))
            last = run;
    return last;
}

std::optional<Run> Calendar::find(std::int64_t runId) const {
    for (const Schedule &schedule : _schedules)
        if (const auto run = schedule.find(runId))
            return run;
    return {};
}

} // namespace gameserver
