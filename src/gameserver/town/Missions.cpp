#include "gameserver/town/Missions.h"

#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Letter.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/rules/Statistics.h"

#include <algorithm>

namespace gameserver {

using engine::Value;

namespace {

Row &rowOf(const Command &command, const Value &mission) {
    return command.row("missions", engine::convert::toText(mission["id"]));
}

// Those of the group that were there before the present ones.
Row &formerMissions(const Command &command, const Value &group) {
    return command.secret("former_missions", engine::convert::toText(group["id"]));
}

void end(const Command &command, const Value &mission) {
    Row &own = rowOf(command, mission);
    if (own.number("active") != 1)
        return;
    if (own.number("claimed") == 0 && Condition(mission["requires"]).isMet(command)) {
        Letter{.body = keyOf(LetterText::MissionLeft), .attachment = mission["payout"]}.post(command);
        own.set("claimed", 1);
        count(command, Statistic::MissionsDone);
    }
    own.set("active", 0);
}

// The table may have another goal for a mission since it began. It would be reached at once by all that the player ever
// did.
void startChangedGoals(const Command &command) {
    for (const Row *own : command.rows.all("user", command.player, "missions"))
        if (own->number("active") == 1 && own->number("claimed") == 0)
            Condition(command.tables.rows("missions")[own->place().key]["requires"]).startMissing(command);
}

// Ends the group's missions, and notes down how far they were in that period.
void putAway(const Command &command, const Value &group, std::int64_t period) {
    engine::ValueMap left;
    for (const auto [id, mission] : command.tables.rows("missions"))
        if (mission["group"].integer() == group["id"].integer() && !missions::isStaged(mission) &&
            rowOf(command, mission).number("active") == 1) {
            end(command, mission);
            left.set(id, missions::progress(command, mission));
        }
    formerMissions(command, group).set("period", period).set("missions", engine::json::encode(left));
}

// Missions of the same "slot" take turns; those without a slot always come. What counts are the player's own periods:
// by the calendar, whoever comes every third day would get the same one of three for ever.
void renewGroup(const Command &command, const Value &group, std::int64_t period) {
    Row &turns = command.secret("mission_turns", engine::convert::toText(group["id"]));
    const std::int64_t turn = turns.exists() ? turns.number("turn") + 1 : period;
    turns.set("turn", turn);
    std::map<std::int64_t, std::vector<Value>> slots;
    for (const auto [id, mission] : command.tables.rows("missions")) {
        if (mission["group"].integer() != group["id"].integer() || missions::isStaged(mission))
            continue;
        if (const std::int64_t slot = mission["slot"].integer())
            slots[slot].push_back(mission);
        else
            missions::begin(command, mission);
    }
    for (const auto &[slot, rivals] : slots)
        missions::begin(command, rivals[std::size_t(turn) % rivals.size()]);
}

} // namespace

bool missions::isStaged(const Value &mission) {
    return !Condition(mission["auto_trigger"]).isEmpty();
}

void missions::begin(const Command &command, const Value &mission) {
    rowOf(command, mission).set("active", 1).set("claimed", 0).set("group", mission["group"]);
    Condition(mission["requires"]).restart(command);
}

engine::ValueMap missions::progress(const Command &command, const Value &mission) {
    return {{"claimed", rowOf(command, mission).number("claimed")},
            {"gains", Condition(mission["requires"]).gains(command)}};
}

void missions::resume(const Command &command, const Value &progresses) {
    for (const auto [id, progress] : progresses.map())
        if (const Value mission = command.tables.rows("missions")[id]; mission.isMap()) {
            rowOf(command, mission).set("active", 1).set("claimed", progress["claimed"]).set("group", mission["group"]);
            Condition(mission["requires"]).restartWith(progress["gains"].map(), command);
        }
}

// Periods count from 1970, so those of a day begin at midnight UTC. When the clock has gone back, the missions of that
// period go on, if they were the last ones. Otherwise the present ones stay until the next period, and also when the
// clock returns to their own.
void missions::renew(const Command &command) {
    startChangedGoals(command);
    for (const auto [id, group] : command.tables.rows("mission_groups")) {
        const std::int64_t interval = std::max<std::int64_t>(group["sync_interval"].integer(), 1);
        const std::int64_t period = command.now / interval;
        Row &own = command.row("mission_groups", id), &left = command.secret("left_missions", id);
        const std::int64_t last = own.number("last_reset_time") / interval;
        if (last == period)
            continue;
        std::int64_t present = left.exists() ? left.number("period") : last; // to which the missions belong
        if (const Row &former = formerMissions(command, group); former.exists() && former.number("period") == period) {
            const Value progresses = engine::json::decode(former.text("missions"));
            putAway(command, group, std::exchange(present, period));
            resume(command, progresses);
        } else if (period > last && period != present) {
            putAway(command, group, std::exchange(present, period));
            renewGroup(command, group, period);
        }
        if (present != period)
            left.set("period", present);
        else if (left.exists())
            command.rows.remove(left);
        own.set("last_reset_time", period * interval);
    }
}

void missions::cleanUp(const Command &command) {
    for (Row *own : command.rows.all("user", command.player, "missions"))
        if (!command.tables.rows("missions")[own->place().key].isMap())
            command.rows.remove(*own);
}

} // namespace gameserver
