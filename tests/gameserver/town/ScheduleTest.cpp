/*
 * Builds schedules from rows of text and compares the runs they give with dates written out here.
 * Moments go in as seconds since 1970 in UTC; latest, next and find give back runs whose start,
 * end, id or subtype is then checked. A row with a mistake must throw while the schedule is built,
 * before a run is asked for.
 */
#include "gameserver/town/Schedule.h"

#include <chrono>
#include <gtest/gtest.h>

using gameserver::Schedule;
using namespace std::chrono;

namespace {

std::int64_t at(year_month_day date, seconds time = {}) {
    return (sys_days(date) + time).time_since_epoch().count();
}

Schedule schedule(const char *from, const char *every, const char *lasts, int id = 7, const char *subtype = "") {
    return Schedule(
        {{"id", id}, {"type", 4}, {"subtype", subtype}, {"from", from}, {"every", every}, {"lasts", lasts}});
}

} // namespace

TEST(ScheduleTest, ReadsTheClock) {
    const Schedule evenings = schedule("2020-01-01T17:00", "3 days", "4 hours");
    const Schedule february = schedule("2020-02-01", "1 year", "1 month");
    const Schedule months = schedule("2020-01-01", "1 month", "1 month");
    const Schedule once = schedule("2027-05-01", "999 years", "3 days");
    struct Case {
        const Schedule &schedule;
        std::int64_t now, start, end, next;
    };
    // A run includes its first second: at 16:59:59 on 4 January the latest evening is still that
    // of the 1st, though it ended at 21:00, and at 17:00 the new one counts. Months follow the
    // calendar, so February ends on 1 March in 2027 and in the leap year 2028 alike.
    const Case cases[] = {
        {evenings, at(2020y / 1 / 4, 17h - 1s), at(2020y / 1 / 1, 17h), at(2020y / 1 / 1, 21h), at(2020y / 1 / 4, 17h)},
        {evenings, at(2020y / 1 / 4, 17h), at(2020y / 1 / 4, 17h), at(2020y / 1 / 4, 21h), at(2020y / 1 / 7, 17h)},
        {february, at(2028y / 1 / 31), at(2027y / 2 / 1), at(2027y / 3 / 1), at(2028y / 2 / 1)},
        {february, at(2028y / 2 / 29), at(2028y / 2 / 1), at(2028y / 3 / 1), at(2029y / 2 / 1)},
        {months, at(2037y / 12 / 31, 23h), at(2037y / 12 / 1), at(2038y / 1 / 1), at(2038y / 1 / 1)},
        {once, at(2050y / 1 / 1), at(2027y / 5 / 1), at(2027y / 5 / 4), at(3026y / 5 / 1)},
    };
    for (const Case &one : cases) {
        const auto run = one.schedule.latest(one.now).value();
        EXPECT_EQ(run.start, one.start);
        EXPECT_EQ(run.end, one.end);
        EXPECT_EQ(one.schedule.next(one.now).start, one.next);
        EXPECT_NE(one.schedule.next(one.now).id, run.id);
        // The id alone must lead back to the same run.
        EXPECT_EQ(one.schedule.find(run.id).value().start, run.start);
    }
    // Midnight lies before the first evening at 17:00, so there is no latest run yet, while next
    // already gives that evening.
    EXPECT_FALSE(evenings.latest(at(2020y / 1 / 1)));
    EXPECT_EQ(evenings.next(0).start, at(2020y / 1 / 1, 17h));
    // The ids -993 and 2'147'483'007 differ from the row's id 7 by whole thousands, and still they
    // name no run.
    for (const std::int64_t foreign : {0, 8, -993, 2'147'483'007})
        EXPECT_FALSE(february.find(foreign)) << foreign;
}

TEST(ScheduleTest, TakesSubtypesInTurns) {
    const Schedule puzzles = schedule("2020-01-01", "1 day", "1 day", 7, "3, 1, 2");
    std::vector<std::int64_t> subtypes;
    // The fourth day goes back to the first subtype of the list.
    for (unsigned day = 1; day <= 4; ++day)
        subtypes.push_back(puzzles.latest(at(2020y / 1 / day))->subtype);
    EXPECT_EQ(subtypes, (std::vector<std::int64_t>{3, 1, 2, 3}));
}

TEST(ScheduleTest, NamesMistakes) {
    for (const char *from : {"", "2021-02-29", "2020-01-01T24:00", "2020-01-01 17:00", "12-01"})
        EXPECT_THROW(schedule(from, "1 day", "1 day"), std::invalid_argument) << from;
    // A run of 8 days would outlast the week until the next start.
    for (const char *lasts : {"", "s", "1", "0 days", "-1 day", "1 fortnight", "8 days"})
        EXPECT_THROW(schedule("2020-01-01", "1 week", lasts), std::invalid_argument) << lasts;
    EXPECT_THROW(schedule("2020-01-01", "1 day", "1 day", 1000), std::invalid_argument);
    EXPECT_THROW(schedule("2020-01-01", "1 day", "1 day", 7, "1; 2"), std::invalid_argument);
}
