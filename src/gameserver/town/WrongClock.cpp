/*
 * Brings stored times that lie too far ahead of the present clock back to it. Times of past
 * actions are cut to now, and the next login reward to the coming midnight. Times within these
 * bounds stay as they are, so a second call at the same moment changes nothing.
 */
#include "gameserver/town/WrongClock.h"

#include "gameserver/commands/Command.h"

namespace gameserver {

namespace {

// These columns are compared with the present as the limit, so one that lies ahead of it is set to
// now. Earlier times keep the wait that has already passed.
void pullBackCooldowns(const Command &command) {
    for (const auto &[rowSet, column] : {std::pair{"personal", "periodic_time"},
                                         {"personal", "last_low_powerup_seen"},
                                         {"personal", "last_low_currency_seen"},
                                         {"personal", "last_content_alarm"},
                                         {"personal", "alliance_last_created"},
                                         {"personal", "alliance_news_seen"},
                                         {"personal", "rating_time"},
                                         {"ad_placements", "last_used"},
                                         {"sale_packages", "buy_time"},
                                         {"currencies", "sync_last"}})
        for (Row *row : command.rows.all("user", command.player, rowSet))
            if (row->number(column) > command.now)
                row->set(column, command.now);
}

// One reward a day, whatever the clock said when it was claimed.
void pullBackLoginRewards(const Command &command) {
    // The end of the present day, not now, or a second reward could be had today. With days of
    // 86400 seconds, 200000 gives (2 + 1) * 86400 = 259200.
    const std::int64_t midnight = (command.now / secondsOfDay + 1) * secondsOfDay;
    for (Row *group : command.rows.all("user", command.player, "login_reward_groups_2"))
        if (group->number("next_claim_time") > midnight)
            group->set("next_claim_time", midnight);
}

} // namespace

void pullBackWaits(const Command &command) {
    pullBackCooldowns(command);
    pullBackLoginRewards(command);
}

} // namespace gameserver
