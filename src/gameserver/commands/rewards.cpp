// Missions, achievements and the other goals and gifts that have game tables of their own. The client repeats each of
// these commands until the rows say that it is done.
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/town/Missions.h"
#include "gameserver/town/Seasons.h"
#include "gameserver/town/Tracks.h"

#include <algorithm>

namespace gameserver {

using engine::Value;

namespace {

// Marks a goal as claimed and pays it, once it is reached.
void claim(const Command &command, Row &own, const Value &goal) {
    // The caller picks the row, so missions and achievements share this code as long as their rows
    // have "claimed" and their tables have "requires" and "payout".
    Command::requireUnclaimed(own.number("claimed") == 0);
    Command::require(Condition(goal["requires"]).isMet(command), "not reached");
    own.set("claimed", 1);
    command.pay(readAmounts(goal["payout"]));
}

// --- Missions ---

void unlockMission(Command &command) {
    const Value mission = command.offer("missions", "missionId");
    // Other missions can't be unlocked singly.
    Command::require(missions::isStaged(mission), "comes with its group");
    const std::int64_t start = command.running(EventType::Rescue).start;
    // The trigger is judged from the start of the running rescue event, not from the player's own
    // beginning.
    Command::require(Condition(mission["auto_trigger"], 1, start).isMet(command), "too early");
    Command::require(seasons::isNextMission(command, mission), "not its turn");
    // A repeated command leaves a mission that has a row as it is, instead of beginning it anew.
    if (!command.row("missions", command.text("missionId")).exists())
        missions::begin(command, mission);
}

void claimMission(Command &command) {
    const Value mission = command.offer("missions", "missionType");
    Row &own = command.row("missions", command.text("missionType"));
    // Being active is tested here, being unclaimed and reached in claim(). All three must hold
    // before the mission is counted below.
    Command::requireUnclaimed(own.number("active") == 1, "not active");
    claim(command, own, mission);
    count(command, Statistic::MissionsDone);
    if (!missions::isStaged(mission))
        return;
    // Only staged missions get this far: they bring one event token on top of their payout, and
    // the client is told what was paid.
    command.row(Currency::EventTokens).add("amount", 1);
    command.answer("chanceDropPayout", mission["payout"]);
}

void claimAchievement(Command &command) {
    const Value achievement = command.offer("achievements", "typeId");
    claim(command, command.row("achievements", command.text("typeId")), achievement);
}

// --- Rewards for coming back ---

bool isRunning(const Value &group, std::int64_t now) {
    // Both ends belong to the run, and an end of -1 means that it never ends.
    return group["start_time"].integer() <= now &&
           (group["end_time"].integer() == -1 || now <= group["end_time"].integer());
}

// In the order of the table. After the last comes -1, or the first again in a group that is "looping".
void offerRewardAfter(const Command &command, Row &own, const Value &group, std::int64_t claimed) {
    std::vector<std::int64_t> rewards;
    // Rewards are matched by the group's "payout_group", not by its own id, so several groups may
    // share one list.
    for (const auto [id, reward] : command.tables.rows("login_rewards"))
        if (reward["group_id"].integer() == group["payout_group"].integer())
            rewards.push_back(reward["id"].integer());
    auto place = rewards.begin();
    // With rewards 4, 7 and 9, a claimed -1 leads to 4, 4 leads to 7, and 9 leads to the end. A
    // reward that has left the table counts as the last one.
    if (claimed != -1 && (place = std::ranges::find(rewards, claimed)) != rewards.end())
        ++place;
    if (place == rewards.end() && group["looping"].integer() == 1)
        place = rewards.begin();
    // A group without rewards gives -1 even if it loops, as its beginning is also its end.
    const std::int64_t next = place == rewards.end() ? -1 : *place;
    // "claimed" becomes 1 only when nothing follows, and claimLoginReward then refuses the whole
    // group.
    own.set("next_reward_id", next).set("next_claim_id", next).set("claimed", int(next == -1));
}

std::int64_t nextMidnight(const Command &command) {
    // The division drops the part of the day that has passed. With 86400 seconds a day, 200000
    // lies in day 2 and gives 259200. Exactly at midnight the result is the following one.
    return (command.now / secondsOfDay + 1) * secondsOfDay;
}

void beginLoginRewards(Command &command) {
    for (const auto [id, group] : command.tables.rows("login_reward_groups")) {
        if (!isRunning(group, command.now))
            continue;
        Row &own = command.row("login_reward_groups_2", id);
        // A changed start time means a new run of the group, which begins again with the first
        // reward. Within the same run the row is left alone, or each sync would set the player
        // back.
        if (!own.exists() || own.number("start_time") != group["start_time"].integer()) {
            own.set("type_id", group["id"]).set("start_time", group["start_time"]).set("end_time", group["end_time"]);
            // The claim time is now, so the first reward can be had at once.
            offerRewardAfter(command, own.set("next_claim_time", command.now), group, -1);
        }
    }
}

// One a day.
void claimLoginReward(Command &command) {
    const Value group = command.offer("login_reward_groups", "row_id");
    Row &own = command.row("login_reward_groups_2", command.text("row_id"));
    Command::require(own.exists() && isRunning(group, command.now), "nothing is waiting");
    Command::requireUnclaimed(own.number("claimed") == 0 && own.number("next_claim_time") <= command.now, "too early");
    Command::require(Condition(group["req_ml"]).isMet(command), "not yet for this player");
    // Read before offerRewardAfter puts the next reward in its place.
    const std::int64_t reward = own.number("next_reward_id");
    command.pay(readAmounts(command.tables.cell("login_rewards", reward, "payout")));
    command.answer("reward_id", reward);
    // The order moves on only with a claim, so a missed day delays the rewards but skips none.
    offerRewardAfter(command, own.set("next_claim_time", nextMidnight(command)), group, reward);
}

// --- What grows by itself ---

// One unit for each step of time, up to the currency's limit.
void refillCurrencies(Command &command) {
    for (const auto [id, currency] : command.tables.rows("currencies")) {
        const std::int64_t step = currency["sync_frequency"].integer();
        Row &purse = command.row("currencies", id);
        const std::int64_t room = currency["sync_max"].integer() - purse.number("amount");
        // Whole steps only. A currency without a step above zero never falls due.
        const std::int64_t due = step > 0 ? (command.now - purse.number("sync_last")) / step : 0;
        if (due <= 0 || room <= 0)
            continue;
        purse.add("amount", std::min(due, room));
        // The time moves by the steps paid, so the rest counts towards the next unit: with steps
        // of 300, a last time of 1000 and now 1700, two units are due and the time becomes 1600.
        // Once the limit is reached, the rest is dropped.
        purse.set("sync_last", due >= room ? command.now : purse.number("sync_last") + due * step);
    }
}

} // namespace

// LoginRewardsGroupSync has to come before LoginRewardsGroupClaim2, which refuses a group that has
// no row yet.
static const Handlers handlers{
    {"MissionSync", [](Command &command) { missions::renew(command); }, Effect::Notes},
    {"MissionsCleanUp", [](Command &command) { missions::cleanUp(command); }},
    {"MissionUnlock", unlockMission},
    {"MissionClaim", claimMission},
    {"AchievementClaim", claimAchievement},
    {"LoginRewardsGroupSync", beginLoginRewards, Effect::Notes},
    {"LoginRewardsGroupClaim2", claimLoginReward},
    {"RewardMilestoneClaim", tracks::claim},
    {"CurrencySync", refillCurrencies},
};

} // namespace gameserver
