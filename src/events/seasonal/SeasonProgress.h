#pragma once

#include "events/seasonal/AdventCalendar.h"

#include <optional>
#include <string_view>

// How far the player has come in a seasonal event, read from the player's rows as they are now. The group is the
// event's subtype:
//
//     if (SeasonProgress(event->subType()).hasEnded())
class SeasonProgress {
public:
    explicit SeasonProgress(int groupId) : _groupId(groupId) {}

    int level() const { return mark("level"); }     // stages whose reward was claimed
    int startTime() const { return mark("start"); } // 0 before the player has joined
    bool hasEnded() const { return mark("end") == 1; }
    bool hasSeenPromo() const { return mark("promo_seen") == 1; }
    // When the calendar's next item comes; empty before the first.
    std::optional<int> nextClaimTime() const;
    // At this moment, in the advent calendar that began at that time.
    AdventCalendar calendar(int eventStart) const;

    // Items or missions of the present stage, in whichever of the events runs.
    static int Collected();

private:
    int mark(std::string_view name) const;

    int _groupId;
};
