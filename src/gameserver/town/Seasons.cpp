#include "gameserver/town/Seasons.h"

#include "contract/SeasonStages.h"
#include "engine/value/Convert.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Letter.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/rules/Statistics.h"

#include <algorithm>

namespace gameserver::seasons {

using engine::Value;

namespace {

constexpr const char *marks[]{"start", "level", "end", "promo_seen"};

std::string column(const Run &run, const char *mark) {
    return "advent_" + std::to_string(run.subtype) + "_" + mark;
}

std::int64_t marked(const Command &command, const Run &run, const char *mark) {
    return command.personal().number(column(run, mark));
}

std::int64_t collected(const Command &command) {
    return command.row(Currency::EventTokens).number("amount");
}

std::optional<Run> runningSeason(const Command &command) {
    const auto advent = command.calendar.running(EventType::SeasonalCalendar, command.now);
    return advent ? advent : command.calendar.running(EventType::Rescue, command.now);
}

Run namedRun(const Command &command) {
    const auto run = runningSeason(command);
    Command::require(run && run->subtype == command.number("groupId"), "no such event is running");
    return *run;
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

void goToNextStage(const Command &command, const Run &run) {
    command.personal().add(column(run, "level"), 1);
    command.row(Currency::EventTokens).set("amount", 0);
}

void sendUnclaimed(const Command &command, const Run &run, const Value &reward) {
    if (!reward.isNone())
        Letter{.body = keyOf(LetterText::SeasonOver), .attachment = reward, .time = std::min(run.end, command.now)}
            .post(command);
}

// --- The calendar ---

std::int64_t today(const Command &command, const Run &run) {
    return (command.now - run.start) / secondsOfDay;
}

std::int64_t startOfStage(const Run &run, std::int64_t stage) {
    return run.start + stage * SeasonStages::days * secondsOfDay;
}

// "next_claim_time" is the midnight after the last item; only the server reads "stage", to which that item belongs.
Row &claims(const Command &command, const Run &run) {
    return command.row("login_reward_groups", std::to_string(run.subtype));
}

bool holdsEarlierItems(const Command &command, const Run &run) {
    return collected(command) > 0 && claims(command, run).number("stage") < today(command, run) / SeasonStages::days;
}

// Gives a player who has started the calendar today's item, once. None comes while those of an earlier stage wait.
// Marks the calendar as finished once there is nothing more to get.
void creditAdventItem(const Command &command, const Run &run) {
    if (run.type != EventType::SeasonalCalendar || marked(command, run, "end") == 1)
        return;
    const std::int64_t day = today(command, run), stage = day / SeasonStages::days;
    if (marked(command, run, "start") == 0) {
        if (stage >= SeasonStages::count) // nobody is invited to a calendar that has no day left
            command.personal().set(column(run, "promo_seen"), 1).set(column(run, "end"), 1);
        return;
    }
    Row &own = claims(command, run);
    if (holdsEarlierItems(command, run)) {
        // By a time before the stage's start the game knows that these are to be hung first.
        if (own.number("next_claim_time") >= startOfStage(run, stage))
            own.set("next_claim_time", startOfStage(run, stage) - 1);
    } else if (stage < SeasonStages::count && own.number("next_claim_time") <= command.now) {
        own.set("stage", stage).set("next_claim_time", run.start + (day + 1) * secondsOfDay);
        command.row(Currency::EventTokens).add("amount", 1);
    } else if (day + 1 >= SeasonStages::count * SeasonStages::days && collected(command) == 0) {
        command.personal().set(column(run, "end"), 1);
    }
}

// The items in hand are paid as they are, and that closes their stage.
void closeAdvent(const Command &command, const Run &run) {
    if (collected(command) <= 0)
        return;
    sendUnclaimed(command, run, stageReward(command, run));
    goToNextStage(command, run);
    Row &own = claims(command, run);
    own.set("next_claim_time", startOfStage(run, own.number("stage") + 1));
}

// --- The rescue ---

// Those of the player's stage; none after the last.
std::vector<Value> presentMissions(const Command &command, const Run &run) {
    std::vector<Value> missions;
    if (const std::int64_t stage = marked(command, run, "level"); stage < SeasonStages::count)
        for (const auto [id, mission] : command.tables.rows("missions"))
            if (mission["group"].integer() == run.subtype + stage)
                missions.push_back(mission);
    return missions;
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
    if (run.type == EventType::Rescue)
        return collected(command) >=
               std::min<std::int64_t>(SeasonStages::missions, std::ssize(presentMissions(command, run)));
    return holdsEarlierItems(command, run) || (today(command, run) + 1) % SeasonStages::days == 0;
}

void closeRescue(const Command &command, const Run &run) {
    if (const Value mission = nextMission(command, run);
        mission.isMap() && ownRow(command, mission).exists() && Condition(mission["requires"]).isMet(command)) {
        sendUnclaimed(command, run, mission["payout"]);
        count(command, Statistic::MissionsDone);
        command.row(Currency::EventTokens).add("amount", 1);
    }
    if (isStageComplete(command, run)) {
        sendUnclaimed(command, run, stageReward(command, run));
        goToNextStage(command, run);
    }
    for (Row *own : command.rows.all("user", command.player, "missions"))
        if (const std::int64_t stage = own->number("group") - run.subtype; stage >= 0 && stage < SeasonStages::count)
            command.rows.remove(*own);
}

// --- From run to run ---

// How far the player had come when leaving the run; all zero for a new one.
Row &keptProgress(const Command &command, const Run &run) {
    return command.secret("seasons", std::to_string(run.id));
}

void leave(const Command &command, const Run &run) {
    Row &kept = keptProgress(command, run);
    if (run.type == EventType::SeasonalCalendar) {
        closeAdvent(command, run);
        kept.set("next_claim_time", claims(command, run).number("next_claim_time"));
    } else {
        closeRescue(command, run);
    }
    for (const char *mark : marks) {
        kept.set(mark, marked(command, run, mark));
        command.personal().set(column(run, mark), 0);
    }
    kept.set("collected", collected(command));
    command.row(Currency::EventTokens).set("amount", 0);
}

void enter(const Command &command, const Run &run) {
    const Row &kept = keptProgress(command, run);
    for (const char *mark : marks)
        command.personal().set(column(run, mark), kept.number(mark));
    command.row(Currency::EventTokens).set("amount", kept.number("collected"));
    if (run.type == EventType::SeasonalCalendar)
        claims(command, run).set("group_id", run.subtype).set("next_claim_time", kept.number("next_claim_time"));
}

} // namespace

void settle(const Command &command) {
    const auto run = runningSeason(command);
    if (Row &present = command.secret("season"); present.number("run") != (run ? run->id : 0)) {
        const auto former = command.calendar.find(present.number("run"));
        if (!run && former && command.now < former->start)
            return; // the clock is behind, and nothing else needs the rows
        if (former)
            leave(command, *former);
        if (run)
            enter(command, *run);
        present.set("run", run ? run->id : 0);
    }
    if (run)
        creditAdventItem(command, *run);
}

bool isNextMission(const Command &command, const Value &mission) {
    return nextMission(command, command.running(EventType::Rescue))["id"] == mission["id"];
}

void start(Command &command) {
    const Run run = namedRun(command);
    command.personal().set(column(run, "promo_seen"), 1);
    // The game takes only a time after the run's first second for a start.
    if (command.number("recordTime") == 1 && marked(command, run, "start") == 0)
        command.personal().set(column(run, "start"), std::max(command.now, run.start + 1));
    creditAdventItem(command, run);
}

void payStage(Command &command) {
    const Run run = namedRun(command);
    Command::require(isStageComplete(command, run), "the stage isn't complete");
    const Value reward = stageReward(command, run);
    Command::require(!reward.isNone(), "no such stage");
    goToNextStage(command, run);
    command.pay(readAmounts(reward));
    command.answer("payout", reward);
    creditAdventItem(command, run);
}

void finish(Command &command) {
    const Run run = namedRun(command);
    Command::require(marked(command, run, "level") >= SeasonStages::count || marked(command, run, "end") == 1,
                     "stages are left");
    command.personal().set(column(run, "end"), 1);
}

} // namespace gameserver::seasons
