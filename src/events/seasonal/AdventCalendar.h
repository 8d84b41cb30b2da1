#pragma once

#include "contract/SeasonStages.h"

#include <optional>

// Where a player stands in the advent calendar on one of its days, and what follows from that: the page that opens, the
// look of each day, the reward, the tree. A day brings one item, and a week of them makes a stage of the tree. Days and
// weeks count from 0.
struct AdventCalendar {
    int daysPerWeek = SeasonStages::days;
    int weeks = SeasonStages::count;
    int startTime = 0; // of the event

    int today = 0;
    bool collectedToday = false;           // whether the day's item has come
    int userStartTime = 0;                 // when the player joined
    int iteration = 0;                     // stages decorated
    int items = 0;                         // held, and not yet on the tree
    std::optional<int> nextClaimTime = {}; // of an item; none before the first

    int dayAt(int time) const; // 0 before the event, too
    int currentWeek() const { return today / daysPerWeek; }
    bool hasCurrency() const { return items > 0; }
    // Whether the week's last item has come.
    bool hasFinalCollectedThisWeek() const { return collectedToday && (today + 1) % daysPerWeek == 0; }
    // The player holds items of an earlier week, and has got none in this one.
    bool needCatchup() const;
    // Nothing is left to collect or to decorate.
    bool isOver() const { return iteration >= weeks || (currentWeek() >= weeks && !hasCurrency()); }
    // So it is already on the last day, once its item hangs on the tree.
    bool isLastDayDone() const { return currentWeek() == weeks - 1 && hasFinalCollectedThisWeek() && !hasCurrency(); }
    bool mayDecorate() const;

    int entryPage() const;
    bool isPageOver(int page) const;
    const char *stateOfDay(int day) const; // of a ChickletAdventItem
    int treeLevel() const;
    // What the player holds, and gets by coming on every day that is left of the week.
    int itemsToReward() const;

private:
    int startOfWeek(int week) const;
    int userWeekStart() const; // the week in which the player joined
    bool isCatchupDue() const;
};
