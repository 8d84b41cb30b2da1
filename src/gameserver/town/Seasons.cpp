#include "gameserver/town/Seasons.h"

#include "engine/value/Convert.h"
#include "gameserver/commands/Command.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/town/Letter.h"

#include <algorithm>

namespace gameserver::seasons {

using engine::Value;

namespace {

constexpr std::int64_t stages = 3;
constexpr std::int64_t daysOfStage = 8;
constexpr std::int64_t missionsOfStage = 5;

std::string column(const Run &run, const char *mark) {
    return "advent_" + std::to_string(run.subtype) + "_" + mark;
}

std::int64_t marked(const Command &command, const Run &run, const char *mark) {
    return command.personal().number(column(run, mark));
}

std::int64_t collected(const Command &command) {
    return command.row(Currency::EventTokens).number("amount");
}

Run namedRun(const Command &command) {
    for (const EventType type : {EventType::SeasonalCalendar, EventType::StagedMissions})
        if (const auto run = command.calendar.running(type, command.now);
            run && run->subtype == command.number("groupId"))
            return *run;
    throw Refusal("no such event is running");
}

// None without a row. One with a "level" is for exactly that many items.
Value stageReward(const Command &command, const Run &run) {
    for (const auto [id, reward] : command.tables.rows("advent_payouts"))
        if (reward["group"].integer() == run.subtype &&
            reward["iteration"].integer() == marked(command, run, "level") &&
            (reward["level"].integer() == 0 || reward["level"].integer() == collected(command)))
            return reward["payout"];
    return {};
}

void sendUnclaimed(const Command &command, const Run &run, const Value &reward) {
    if (!reward.isNone())
        Letter{.body = keyOf(LetterText::SeasonOver), .attachment = reward, .time = run.end}.post(command);
}

// --- The calendar ---

std::int64_t today(const Command &command, const Run &run) {
    return (command.now - run.start) / secondsOfDay;
}

// "next_claim_time" is the midnight after the last item; only the server reads "stage", to which that item belongs.
Row &claims(const Command &command, const Run &run) {
    return command.row("login_reward_groups", std::to_string(run.subtype));
}

bool holdsEarlierItems(const Command &command, const Run &run) {
    return collected(command) > 0 && claims(command, run).number("stage") < today(command, run) / daysOfStage;
}

// --- The rescue ---

std::vector<Value> missionsOfGroup(const Command &command, std::int64_t group) {
    std::vector<Value> missions;
    for (const auto [id, mission] : command.tables.rows("missions"))
        if (mission["group"].integer() == group)
            missions.push_back(mission);
    return missions;
}

std::vector<Value> presentMissions(const Command &command, const Run &run) {
    return missionsOfGroup(command, run.subtype + marked(command, run, "level"));
}

// None when the stage has no more.
Value nextMission(const Command &command, const Run &run) {
    const std::vector<Value> missions = presentMissions(command, run);
    const auto place = std::size_t(collected(command));
    return place < missions.size() ? missions[place] : Value();
}

Row &ownRow(const Command &command, const Value &mission) {
    return command.row("missions", engine::convert::toText(mission["id"]));
}

bool isStageComplete(const Command &command, const Run &run) {
    if (collected(command) <= 0)
        return false;
    if (run.type == EventType::StagedMissions)
        return collected(command) >= std::min(missionsOfStage, std::int64_t(presentMissions(command, run).size()));
    return holdsEarlierItems(command, run) || (today(command, run) + 1) % daysOfStage == 0;
}

} // namespace

void beginAnew(const Command &command, const Run &run) {
    for (const char *mark : {"start", "level", "end", "promo_seen"})
        command.personal().set(column(run, mark), 0);
    command.row(Currency::EventTokens).set("amount", 0);
    const auto forget = [&](Row &row) {
        if (row.exists())
            command.rows.remove(row);
    };
    if (run.type == EventType::SeasonalCalendar)
        return forget(claims(command, run));
    for (std::int64_t stage = 0; stage < stages; ++stage)
        for (const Value &mission : missionsOfGroup(command, run.subtype + stage))
            forget(ownRow(command, mission));
}

void endAdvent(const Command &command, const Run &run) {
    if (collected(command) > 0)
        sendUnclaimed(command, run, stageReward(command, run));
    beginAnew(command, run);
}

void endRescue(const Command &command, const Run &run) {
    if (const Value mission = nextMission(command, run);
        mission.isMap() && ownRow(command, mission).exists() && Condition(mission["requires"]).isMet(command)) {
        sendUnclaimed(command, run, mission["payout"]);
        count(command, Statistic::MissionsDone);
        command.row(Currency::EventTokens).add("amount", 1);
    }
    if (isStageComplete(command, run))
        sendUnclaimed(command, run, stageReward(command, run));
    beginAnew(command, run);
}

void creditAdventItem(const Command &command) {
    const auto run = command.calendar.running(EventType::SeasonalCalendar, command.now);
    if (!run || marked(command, *run, "end") == 1)
        return;
    const std::int64_t day = today(command, *run), stage = day / daysOfStage;
    if (marked(command, *run, "start") == 0) {
        if (stage >= stages) // nobody is invited to a calendar that has no day left
            command.personal().set(column(*run, "promo_seen"), 1).set(column(*run, "end"), 1);
        return;
    }
    Row &own = claims(command, *run);
    if (holdsEarlierItems(command, *run)) {
        // By a time before the stage's start the game knows that these are to be hung first.
        if (const std::int64_t stageStart = run->start + stage * daysOfStage * secondsOfDay;
            own.number("next_claim_time") >= stageStart)
            own.set("next_claim_time", stageStart - 1);
    } else if (stage < stages && own.number("next_claim_time") <= command.now) {
        own.set("group_id", run->subtype).set("stage", stage);
        own.set("next_claim_time", run->start + (day + 1) * secondsOfDay);
        command.row(Currency::EventTokens).add("amount", 1);
    } else if (day + 1 >= stages * daysOfStage && collected(command) == 0) {
        command.personal().set(column(*run, "end"), 1);
    }
}

bool isNextMission(const Command &command, const Value &mission) {
    return nextMission(command, command.running(EventType::StagedMissions))["id"] == mission["id"];
}

void start(Command &command) {
    const Run run = namedRun(command);
    command.personal().set(column(run, "promo_seen"), 1);
    // The game takes only a time after the run's first second for a start.
    if (command.number("recordTime") == 1 && marked(command, run, "start") == 0)
        command.personal().set(column(run, "start"), std::max(command.now, run.start + 1));
    creditAdventItem(command);
}

void payStage(Command &command) {
    const Run run = namedRun(command);
    Command::require(isStageComplete(command, run), "the stage isn't complete");
    const Value reward = stageReward(command, run);
    Command::require(!reward.isNone(), "no such stage");
    command.personal().add(column(run, "level"), 1);
    command.row(Currency::EventTokens).set("amount", 0);
    command.pay(readAmounts(reward));
    command.answer("payout", reward);
    creditAdventItem(command);
}

void finish(Command &command) {
    const Run run = namedRun(command);
    Command::require(marked(command, run, "level") >= stages || marked(command, run, "end") == 1, "stages are left");
    command.personal().set(column(run, "end"), 1);
}

} // namespace gameserver::seasons
