// Players who brought others: the link, who came by it, and the prizes for what those reach.
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/rules/Condition.h"

#include <algorithm>

namespace gameserver {

using engine::Value;
using engine::ValueList;

namespace {

// Columns that hold the JSON text of a list of goals. Both say whether the list has changed.
bool addGoal(Row &row, std::string_view column, const Value &goal) {
    ValueList goals = engine::json::decode(row.text(column)).list();
    if (std::ranges::count(goals, goal.integer(), &Value::integer))
        return false;
    goals.add(goal);
    row.set(column, engine::json::encode(goals));
    return true;
}

bool removeGoal(Row &row, std::string_view column, const Value &goal) {
    const ValueList goals = engine::json::decode(row.text(column)).list();
    ValueList others;
    for (const Value &other : goals)
        if (other.integer() != goal.integer())
            others.add(other);
    row.set(column, engine::json::encode(others));
    return others.size() < goals.size();
}

// What the referrer knows of the player.
Row &referral(const Command &command, std::int64_t referrer) {
    return command.rows.at({"user", referrer, "referred_users", std::to_string(command.player)});
}

// Puts the player on the referrer's list, if there is room. Of too many the first goes who has reached nothing yet:
// strangers mustn't keep out those who come later. Who had to go comes back with the first goal.
bool enlist(const Command &command, std::int64_t referrer) {
    Row &own = referral(command, referrer);
    if (own.exists())
        return true;
    std::vector<Row *> brought = command.rows.all("user", referrer, "referred_users");
    if (std::ssize(brought) >= limits::rowsOfOthers) {
        std::erase_if(brought,
                      [](const Row *row) { return row->text("rewards") != "[]" || row->text("collected") != "[]"; });
        if (brought.empty())
            return false;
        command.rows.remove(*std::ranges::min(brought, {}, [](const Row *row) { return row->number("time"); }));
    }
    own.set("time", command.now).set("rewards", "[]").set("collected", "[]");
    return true;
}

bool mayRefer(const Command &command, std::int64_t referrer) {
    return referrer > neighbours::highestId && referrer != command.player &&
           command.rows.at({"user", referrer, "users", ""}).exists();
}

// Only a player's first start counts. A link that names nobody is no reason to ask again at the next one.
void attribute(Command &command) {
    if (command.personal().number("attribution") != 0)
        return;
    command.personal().set("attribution", 1);
    const std::int64_t referrer =
        command.has("userid") ? engine::convert::parseInteger(command.text("userid")).value_or(0) : 0;
    if (mayRefer(command, referrer) && enlist(command, referrer))
        command.personal().set("referred_by", referrer);
}

void createLink(Command &command) {
    command.personal().set("referral_url",
                           command.tables.setting("referral_link").text() + std::to_string(command.player));
}

void sendReferred(Command &command) {
    command.rows.refresh("user", command.player, "referred_users");
    for (const Row *referred : command.rows.all("user", command.player, "referred_users"))
        friends::show(command, referred->number("userid"));
}

void reachGoal(Command &command) {
    const Value goal = command.offer("referral_rewards", "referralRewardType");
    Command::require(Condition(goal["req"]).isMet(command), "not reached");
    const std::int64_t referrer = command.personal().number("referred_by");
    if (addGoal(command.personal(), "referral_goals", goal["id"]) && referrer != 0 && enlist(command, referrer))
        addGoal(referral(command, referrer), "rewards", goal["id"]);
}

void claimPrize(Command &command) {
    const Value goal = command.offer("referral_rewards", "referralRewardType");
    Row &referred = command.row("referred_users", command.text("referredUserId"));
    Command::requireUnclaimed(removeGoal(referred, "rewards", goal["id"]), "nothing is waiting");
    addGoal(referred, "collected", goal["id"]);
    command.pay(readAmounts(goal["payout"]));
}

} // namespace

static const Handlers handlers{
    {"ReferralAttribution", attribute, Effect::Notes},
    {"ReferralCreateLink", createLink},
    {"ReferralsNames", sendReferred},
    {"ReferralRewardReached", reachGoal},
    {"ReferralRewardClaim", claimPrize},
};

} // namespace gameserver
