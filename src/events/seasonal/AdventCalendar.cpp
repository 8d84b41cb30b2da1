/*
 * Derives the calendar's pages, day states and tree level from the fields alone, so the results
 * are only as current as today, items and iteration. The week of joining plus iteration gives the
 * week whose stage the player decorates next, and several decisions compare it with the current
 * week.
 */
#include "events/seasonal/AdventCalendar.h"

#include <algorithm>

static constexpr int unixDay = 24 * 60 * 60;

int AdventCalendar::dayAt(int time) const {
    return std::max(time - startTime, 0) / unixDay;
}

int AdventCalendar::startOfWeek(int week) const {
    return startTime + week * daysPerWeek * unixDay;
}

int AdventCalendar::userWeekStart() const {
    return dayAt(userStartTime) / daysPerWeek;
}

bool AdventCalendar::needCatchup() const {
    // Before the first claim time there is nothing to catch up on.
    return nextClaimTime && *nextClaimTime < startOfWeek(currentWeek()) && hasCurrency();
}

bool AdventCalendar::isCatchupDue() const {
    return needCatchup() && currentWeek() > userWeekStart() + iteration;
}

bool AdventCalendar::mayDecorate() const {
    const bool isLastDay = today + 1 == daysPerWeek * weeks;
    const bool isOwnWeek = currentWeek() == userWeekStart() + iteration;
    return isCatchupDue() || (hasCurrency() && hasFinalCollectedThisWeek() && (isOwnWeek || isLastDay));
}

int AdventCalendar::entryPage() const {
    const int page = needCatchup() ? userWeekStart() + iteration : currentWeek() + int(hasFinalCollectedThisWeek());
    // The last page is the limit, even once its final item has come.
    return std::min(page, weeks - 1);
}

bool AdventCalendar::isPageOver(int page) const {
    return page < currentWeek() || (page == currentWeek() && hasFinalCollectedThisWeek());
}

const char *AdventCalendar::stateOfDay(int day) const {
    // On day 5 with its item collected, days 0 to 5 are collected, 6 is next and 7 upcoming;
    // before that, 5 is active and 6 upcoming.
    if (day < today + int(collectedToday))
        return "StateCollected";
    if (day == today)
        return "StateActive";
    return day == today + int(collectedToday) ? "StateNext" : "StateUpcoming";
}

int AdventCalendar::treeLevel() const {
    if (isCatchupDue())
        return iteration + userWeekStart();
    if (iteration > currentWeek())
        return iteration;
    return currentWeek() + int(hasFinalCollectedThisWeek() && !hasCurrency() && currentWeek() != weeks - 1);
}

int AdventCalendar::itemsToReward() const {
    if (iteration > currentWeek() || (hasFinalCollectedThisWeek() && !hasCurrency()))
        return daysPerWeek;
    // In a 7-day week, on day 9 with that day's item collected and 3 held: 3 + 7 - 2 - 1 = 7.
    return isCatchupDue() ? items : items + daysPerWeek - today % daysPerWeek - int(collectedToday);
}
