/*
 * Reads the player's progress from the rows anew at each call and keeps nothing but the group, so
 * no result outlives a change of the rows.
 */
#include "events/seasonal/SeasonProgress.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"

std::optional<int> SeasonProgress::nextClaimTime() const {
    for (const auto &group : *Game::Me()->getRowSet("login_reward_groups"))
        if (group->getInt("group_id") == _groupId)
            return group->getInt("next_claim_time");
    return {};
}

AdventCalendar SeasonProgress::calendar(int eventStart) const {
    // Without a claim time the 0 lies before now, so nothing counts as collected today.
    AdventCalendar calendar{.startTime = eventStart,
                            .collectedToday = ServerTime::Now() < nextClaimTime().value_or(0),
                            .userStartTime = startTime(),
                            .iteration = level(),
                            .items = Collected(),
                            .nextClaimTime = nextClaimTime()};
    // Set last, because dayAt() is asked of the calendar that was just filled.
    calendar.today = calendar.dayAt(ServerTime::Now());
    return calendar;
}

int SeasonProgress::Collected() {
    return Game::Me()->getRowSet("currencies")->getOrCreate({Currency::EventTokens})->getInt("amount");
}

int SeasonProgress::mark(std::string_view name) const {
    // For group 7 and the name "level" this reads "advent_7_level".
    return Game::Me()->personal()->getInt("advent_" + std::to_string(_groupId) + "_" + std::string(name));
}
