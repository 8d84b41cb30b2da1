/*
 * Checks an AdventCalendar by setting its fields directly and reading back what it would show. A
 * table of visits drives the main test: part of a row builds the calendar, and the rest is what it
 * must answer. Two plain tests then change one calendar step by step, for its end and for the
 * states of its days.
 */
#include "events/seasonal/AdventCalendar.h"

#include <gtest/gtest.h>

#include <ostream>

namespace {

// The latest claim time built here, start + 24 * unixDay = 1'602'073'600, still fits an int.
constexpr int start = 1'600'000'000, unixDay = 24 * 60 * 60;

// The first day is day 0, and 7, 15 and 23 end the weeks.
struct Visit {
    const char *who;
    int today;
    int joined; // the day
    int iteration;
    int items;
    int lastItem; // the day; none before the first

    int page;
    int tree;
    // Items held plus the days of that week that can still bring one: 4 items on day 5, with days
    // 6 and 7 to come, make 6.
    int reward;
    bool decorates;
};
void PrintTo(const Visit &visit, std::ostream *out) {
    *out << visit.who;
}

constexpr int none = -1;
const Visit visits[] = {
    {"on the first day, before its item", 0, 0, 0, 0, none, 0, 0, 8, false},
    {"on the first day", 0, 0, 0, 1, 0, 0, 0, 8, false},
    {"who missed two days of the week", 5, 0, 0, 4, 5, 0, 0, 6, false},
    {"on the week's last day", 7, 0, 0, 8, 7, 1, 0, 8, true},
    {"who has decorated on that day", 7, 0, 1, 0, 7, 1, 1, 8, false},
    {"who comes back after it, and holds items", 9, 0, 0, 7, 6, 0, 0, 7, true},
    {"who joined in the second week", 10, 10, 0, 1, 10, 1, 1, 6, false},
    {"who joined there and ends that week", 15, 10, 0, 6, 15, 2, 1, 6, true},
    {"who joined there and comes back after it", 17, 10, 0, 5, 14, 1, 1, 5, true},
    {"on the very last day", 23, 0, 2, 8, 23, 2, 2, 8, true},
    {"who left out a week, on the very last day", 23, 0, 1, 5, 23, 2, 2, 5, true},
    {"who joined late, on the very last day", 23, 17, 0, 7, 23, 2, 2, 7, true},
};

class AdventVisitTest : public testing::TestWithParam<Visit> {};

TEST_P(AdventVisitTest, ShowsWhatIsDue) {
    const Visit &visit = GetParam();
    // The minute added to the joining time puts it inside that day, not on its very first second.
    AdventCalendar calendar{.startTime = start,
                            .today = visit.today,
                            .collectedToday = visit.lastItem == visit.today,
                            .userStartTime = start + visit.joined * unixDay + 60,
                            .iteration = visit.iteration,
                            .items = visit.items};
    // The next item is due when the day after the last one begins: an item on day 6 gives start +
    // 7 days.
    if (visit.lastItem != none)
        calendar.nextClaimTime = start + (visit.lastItem + 1) * unixDay;
    EXPECT_EQ(calendar.entryPage(), visit.page);
    EXPECT_EQ(calendar.treeLevel(), visit.tree);
    EXPECT_EQ(calendar.itemsToReward(), visit.reward);
    EXPECT_EQ(calendar.mayDecorate(), visit.decorates);
    EXPECT_FALSE(calendar.isOver());
}
INSTANTIATE_TEST_SUITE_P(, AdventVisitTest, testing::ValuesIn(visits));

TEST(AdventCalendarTest, EndsWithTheLastDecorationOrItsDays) {
    AdventCalendar calendar{.startTime = start, .today = 23, .collectedToday = true, .iteration = 2};
    EXPECT_TRUE(calendar.isLastDayDone());
    EXPECT_FALSE(calendar.isOver());
    calendar.today = 24;
    EXPECT_TRUE(calendar.isOver());
    // Items in hand keep the event open past day 23, until the third decoration is done.
    calendar.items = 3;
    EXPECT_FALSE(calendar.isOver());
    calendar.iteration = 3;
    EXPECT_TRUE(calendar.isOver());
}

TEST(AdventCalendarTest, ShowsItsDays) {
    AdventCalendar calendar{.startTime = start, .today = 8};
    // A past day reads as collected even though no item was given to this calendar.
    EXPECT_STREQ(calendar.stateOfDay(7), "StateCollected");
    EXPECT_STREQ(calendar.stateOfDay(8), "StateActive");
    EXPECT_STREQ(calendar.stateOfDay(9), "StateUpcoming");
    calendar.collectedToday = true;
    EXPECT_STREQ(calendar.stateOfDay(8), "StateCollected");
    EXPECT_STREQ(calendar.stateOfDay(9), "StateNext");
    EXPECT_STREQ(calendar.stateOfDay(10), "StateUpcoming");
}

} // namespace
