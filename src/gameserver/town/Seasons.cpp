#include "gameserver/town/Seasons.h"

#include "contract/SeasonStages.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Letter.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/town/Missions.h"
#include "gameserver/town/Ornaments.h"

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
Value rewardOf(const Command &command, const Run &run, std::int64_t stage, std::int64_t items) {
    for (const auto [id, reward] : command.tables.rows("advent_payouts"))
        if (reward["group"].integer() == run.subtype && reward["iteration"].integer() == stage &&
            (reward["level"].integer() == 0 || reward["level"].integer() == items))
            return reward["payout"];
    return {};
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

Row &claims(const Command &command, const Run &run) {
    return command.row("login_reward_groups", std::to_string(run.subtype));
}

// Whatever is set goes to the game, so this leaves alone what is so already.
void correct(Row &row, std::string_view column, std::int64_t value) {
    if (row.number(column) != value)
        row.set(column, value);
}

// For players who joined before their days were noted. Their rows tell the number of items in hand and their "stage",
// and how many stages were paid before it.
void noteFormerDays(const Command &command, const Run &run, Ornaments &ornaments) {
    const Row &own = claims(command, run);
    const std::int64_t items = collected(command);
    std::int64_t lastDay = (own.number("next_claim_time") - run.start - 1) / secondsOfDay;
    const std::int64_t stage = items > 0 ? own.number("stage") : lastDay / SeasonStages::days + 1;
    for (std::int64_t paid = std::max<std::int64_t>(stage - marked(command, run, "level"), 0); paid < stage; ++paid) {
        for (std::int64_t day = 0; day < SeasonStages::days; ++day)
            ornaments.take(paid * SeasonStages::days + day);
        ornaments.pay(paid);
    }
    lastDay = std::min({lastDay, (stage + 1) * SeasonStages::days - 1, today(command, run)});
    for (std::int64_t day = lastDay; day >= 0 && day > lastDay - items; --day)
        ornaments.take(day);
}

Ornaments ornamentsOf(const Command &command, const Run &run) {
    Ornaments ornaments(command, run);
    if (!ornaments.exist() && marked(command, run, "start") != 0)
        noteFormerDays(command, run, ornaments);
    return ornaments;
}

// Gives a player who has started the calendar today's item, and tells the game where he stands.
void settleCalendar(const Command &command, const Run &run) {
    if (run.type != EventType::SeasonalCalendar)
        return;
    Row &personal = command.personal();
    const std::int64_t day = today(command, run), stage = day / SeasonStages::days;
    const std::int64_t start = marked(command, run, "start");
    if (start == 0) { // nobody is invited to a calendar that has no day left
        if (const std::int64_t isTooLate = stage >= SeasonStages::count; marked(command, run, "end") != isTooLate)
            personal.set(column(run, "promo_seen"), isTooLate).set(column(run, "end"), isTooLate);
        return;
    }
    Ornaments ornaments = ornamentsOf(command, run);
    if (stage < SeasonStages::count)
        ornaments.take(day);
    const auto inHand = ornaments.stageInHand(day);
    // The game adds the days to come by itself.
    correct(command.row(Currency::EventTokens), "amount", inHand ? ornaments.found(*inHand, day) : 0);
    // By a time before the stage's start the game knows that older items are to be hung first.
    correct(claims(command, run), "next_claim_time",
            inHand && *inHand < stage ? startOfStage(run, stage) - 1 : run.start + (day + 1) * secondsOfDay);
    correct(personal, column(run, "start"), std::min(start, std::max(command.now, run.start + 1)));
    correct(personal, column(run, "level"), ornaments.stagesBefore(inHand.value_or(stage + 1)));
    correct(personal, column(run, "end"), !inHand && day + 1 >= SeasonStages::count * SeasonStages::days);
}

// Gives the reward, which is still to be paid. A clock that was ahead may have had a part of it sent by letter.
Value hang(const Command &command, const Run &run, std::int64_t stage) {
    Ornaments ornaments = ornamentsOf(command, run);
    const std::int64_t number = ornaments.stagesBefore(stage), paid = ornaments.paid(stage);
    const Value reward = rewardOf(command, run, number, ornaments.found(stage));
    ornaments.pay(stage);
    if (paid == 0)
        return reward;
    const Value sent = rewardOf(command, run, number, paid);
    return engine::json::encode(writeAmounts(unpaidPart(readAmounts(reward), readAmounts(sent))));
}

// None before the last day of their stage.
Value hangItemsInHand(const Command &command, const Run &run) {
    const std::int64_t day = today(command, run);
    const Ornaments ornaments = ornamentsOf(command, run);
    const auto stage = ornaments.stageInHand(day);
    return stage && ornaments.canBeHung(*stage, day) ? hang(command, run, *stage) : Value();
}

void closeCalendar(const Command &command, const Run &run) {
    const Ornaments ornaments = ornamentsOf(command, run);
    for (std::int64_t stage = 0; stage < SeasonStages::count; ++stage)
        if (ornaments.found(stage) > ornaments.paid(stage))
            sendUnclaimed(command, run, hang(command, run, stage));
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

// Gives the stage's reward, which is still to be paid; none while a mission is left.
Value finishStage(const Command &command, const Run &run) {
    const std::int64_t done = collected(command), stage = marked(command, run, "level");
    if (done == 0 || done < std::min<std::int64_t>(SeasonStages::missions, std::ssize(presentMissions(command, run))))
        return {};
    command.personal().set(column(run, "level"), stage + 1);
    command.row(Currency::EventTokens).set("amount", 0);
    return rewardOf(command, run, stage, done);
}

void closeRescue(const Command &command, const Run &run) {
    if (const Value mission = nextMission(command, run);
        mission.isMap() && ownRow(command, mission).exists() && Condition(mission["requires"]).isMet(command)) {
        sendUnclaimed(command, run, mission["payout"]);
        count(command, Statistic::MissionsDone);
        ownRow(command, mission).set("claimed", 1);
        command.row(Currency::EventTokens).add("amount", 1);
    }
    sendUnclaimed(command, run, finishStage(command, run));
}

// --- From run to run ---

// How far the player had come when leaving the run; all zero for a new one.
Row &keptProgress(const Command &command, const Run &run) {
    return command.secret("seasons", std::to_string(run.id));
}

void putAwayMissions(const Command &command, const Run &run) {
    engine::ValueMap begun;
    for (Row *own : command.rows.all("user", command.player, "missions"))
        if (const std::int64_t stage = own->number("group") - run.subtype; stage >= 0 && stage < SeasonStages::count) {
            const std::string &id = own->place().key;
            begun.set(id, missions::progress(command, command.tables.rows("missions")[id]));
            command.rows.remove(*own);
        }
    keptProgress(command, run).set("missions", engine::json::encode(begun));
}

void takeUpMissions(const Command &command, const Run &run) {
    missions::resume(command, engine::json::decode(keptProgress(command, run).text("missions")));
}

void leave(const Command &command, const Run &run) {
    Row &kept = keptProgress(command, run);
    if (run.type == EventType::SeasonalCalendar) {
        closeCalendar(command, run);
        kept.set("next_claim_time", claims(command, run).number("next_claim_time"));
    } else {
        closeRescue(command, run);
        putAwayMissions(command, run);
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
    else
        takeUpMissions(command, run);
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
        settleCalendar(command, *run);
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
    settleCalendar(command, run);
}

void payStage(Command &command) {
    const Run run = namedRun(command);
    const Value reward =
        run.type == EventType::SeasonalCalendar ? hangItemsInHand(command, run) : finishStage(command, run);
    Command::requireUnclaimed(!reward.isNone(), "the stage isn't complete");
    command.pay(readAmounts(reward));
    command.answer("payout", reward);
    settleCalendar(command, run);
}

void finish(Command &command) {
    const Run run = namedRun(command);
    Command::require(marked(command, run, "level") >= SeasonStages::count || marked(command, run, "end") == 1,
                     "stages are left");
    command.personal().set(column(run, "end"), 1);
}

} // namespace gameserver::seasons
