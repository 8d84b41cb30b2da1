#include "gameserver/town/Tournament.h"

#include "contract/TierId.h"
#include "engine/value/Convert.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Letter.h"
#include "gameserver/town/Leaderboard.h"
#include "gameserver/town/Settlement.h"
#include "gameserver/town/Tiers.h"

namespace gameserver {

using engine::ValueMap;

namespace {

std::optional<Run> today(const Command &command) {
    return command.calendar.running(EventType::SoloTournament, command.now);
}

bool arePointsDoubled(const Command &command) {
    const auto run = command.calendar.running(EventType::DoublePoints, command.now);
    return run && Entry(command, *run).exists();
}

// The level at which the player has begun that tournament, the one reached there when it was entered or left last, and
// how many groups of levels it has paid.
Row &dailyLevels(const Command &command, std::int64_t run) {
    return command.secret("daily_levels", std::to_string(run));
}

std::int64_t levelsWon(const Command &command, const Run &run) {
    const Row &user = command.user();
    const bool isAtIt = user.number("daily_level_event") == run.id;
    const std::int64_t level = isAtIt ? user.number("daily_level") : dailyLevels(command, run.id).number("level");
    return std::max<std::int64_t>(level - 1, 0);
}

// Another day goes on where the last one stopped on the way to a gift. It begins with the first group of levels again.
std::int64_t levelGoingOn(const Command &command, std::int64_t lastLevel, bool oneFurther) {
    std::int64_t won = std::max<std::int64_t>(lastLevel, 1) - 1, ofFirstGroup = 0;
    for (const auto [id, group] : command.tables.rows("level_groups")) {
        const std::int64_t count = group["level_count"].integer();
        if (ofFirstGroup == 0)
            ofFirstGroup = count;
        if (won < count)
            break;
        won -= count;
    }
    return 1 + std::min(won + oneFurther, ofFirstGroup);
}

// 0 for a day on which the player never was.
std::int64_t startOf(const Command &command, const Row &day) {
    const auto run = command.calendar.find(engine::convert::toInt64(day.place().key));
    return run && day.exists() ? run->start : 0;
}

// The clock may be put back only now: a day to come that brought neither a win nor a gift never was.
void leaveDay(const Command &command, Row &day, const Run &next) {
    day.set("level", command.user().number("daily_level"));
    if (next.start < startOf(command, day) && day.number("level") == day.number("begun") && !day.number("gifts"))
        command.rows.remove(day);
}

// At which the player left the last day before that one; 0 without any.
std::int64_t levelOfDayBefore(const Command &command, const Run &run) {
    std::int64_t latest = 0, level = 0;
    for (const Row *day : command.rows.all("server", command.player, "daily_levels"))
        if (const std::int64_t start = startOf(command, *day); latest < start && start < run.start) {
            latest = start;
            level = day->number("level");
        }
    return level;
}

// A new day goes on from the one before it, and brings one level for coming back: so the gift is in reach for who plays
// a few games a day. A wrong clock may have shown another day since, or begun this one already: then the highest level
// holds. The way back from a day that was played brings none.
std::int64_t levelOnEntering(const Command &command, const Run &run, std::int64_t former) {
    const Row &known = dailyLevels(command, run.id);
    const std::int64_t before = levelOfDayBefore(command, run);
    const bool comesBack = before > 0 && !known.exists() && startOf(command, dailyLevels(command, former)) < run.start;
    const std::int64_t present =
        known.exists() ? known.number("level") : levelGoingOn(command, command.user().number("daily_level"), false);
    return std::max(present, levelGoingOn(command, before, comesBack));
}

} // namespace

void tournament::tellGoal(Command &command) {
    const auto tell = [&](const engine::Value &tier, std::int64_t points) {
        command.answer("nextId", tier);
        command.answer("pointsToNext", points);
    };
    const auto run = today(command);
    if (!run)
        return tell(TierId::None, 0);
    const Leaderboard board({command, *run});
    const Tiers tiers(board);
    const std::int64_t score = board.own().points;
    if (const Tiers::Tier *next = tiers.above(score))
        tell(next->row["id"], next->enterScore - score);
    else if (board.rank() > 1)
        tell(TierId::Leader, board.others().front().points - score);
    else
        tell(TierId::None, 0);
}

std::int64_t tournament::countGame(Command &command, std::int64_t points) {
    if (arePointsDoubled(command))
        points *= 2;
    const std::int64_t total = command.secret("standing").number("score");
    command.answer("oldTotalScore", total);
    command.answer("totalScore", total + points);
    if (const auto run = today(command)) {
        const Leaderboard board({command, *run});
        const Tiers tiers(board);
        command.answer("oldTierInfo", tiers.describe(board.own().points));
        command.answer("tierInfo", tiers.describe(board.own().points + points));
    }
    addPoints(command, points);
    return points;
}

void tournament::addPoints(const Command &command, std::int64_t points) {
    command.secret("standing").add("score", points);
    for (const Run &race : command.calendar.running(command.now))
        if (const Entry entry(command, race); entry.type["scoring_method"].text() == "Game points" && entry.exists())
            entry.add(points);
    const auto run = today(command);
    if (!run)
        return;
    const Entry entry(command, *run);
    entry.add(points);
    Row &bestDay = command.row("stats", "highest_daily_score");
    bestDay.set("c", std::max(bestDay.number("c"), entry.score()));
}

void tournament::settleDailyLevels(const Command &command) {
    const auto run = today(command);
    Row &user = command.user();
    const std::int64_t former = user.number("daily_level_event");
    if (!run || run->id == former)
        return;
    if (former)
        leaveDay(command, dailyLevels(command, former), *run);
    const std::int64_t level = former ? levelOnEntering(command, *run, former) : 1;
    Row &present = dailyLevels(command, run->id);
    if (!present.exists())
        present.set("begun", level);
    present.set("level", level);
    user.set("daily_level", level).set("daily_level_event", run->id);
    if (const std::int64_t paid = present.number("gifts"))
        command.personal().set("level_group_event", run->id).set("level_group_payout", paid);
}

void tournament::climbDailyLevel(const Command &command) {
    if (today(command))
        command.user().add("daily_level", 1);
}

engine::Value tournament::takeLevelGift(const Command &command, const Run &run) {
    Row &levels = dailyLevels(command, run.id);
    const std::int64_t paid = levels.number("gifts");
    std::int64_t lastLevel = 0;
    for (const auto [id, group] : command.tables.rows("level_groups")) {
        lastLevel += group["level_count"].integer();
        if (group["id"].integer() != paid + 1)
            continue;
        if (levelsWon(command, run) < lastLevel)
            break;
        levels.set("gifts", paid + 1);
        command.personal().set("level_group_event", run.id).set("level_group_payout", paid + 1);
        return group["payout"];
    }
    return {};
}

void tournament::sendUnclaimedLevelGifts(const Command &command, const Run &run) {
    for (auto gift = takeLevelGift(command, run); !gift.isNone(); gift = takeLevelGift(command, run))
        Letter{.body = keyOf(LetterText::LevelGift), .attachment = gift, .time = run.end}.post(command);
}

ValueMap tournament::standingOf(const Command &command, std::int64_t player) {
    const auto run = today(command);
    if (!run)
        return {};
    const Leaderboard board({command, *run, player});
    const std::int64_t points = board.own().points;
    return {
        {"tier", Tiers(board).describe(points)["tiers"]["in"][0]["id"]}, {"rank", board.rank()}, {"points", points}};
}

void tournament::sendResult(const Command &command, const Run &run) {
    const Entry entry(command, run);
    if (entry.score() <= 0)
        return;
    const Leaderboard board(entry);
    const Tiers tiers(board);
    const Tiers::Tier *const tier = tiers.reached(entry.score());
    const auto prize = tier ? takePrizeOfPlace(command, run, tier->row["payout"]) : std::nullopt;
    if (!prize)
        return;
    Letter{
        .body = keyOf(LetterText::TournamentResult),
        .words = {{"rank", board.rank()}},
        .attachment = *prize,
        .folder = LetterFolder::Results,
        .metadata = {{"eventId", run.id}, {"prize", tier->row["id"]}, {"score", entry.score()}, {"rank", board.rank()}},
        .time = run.end}
        .post(command);
}

} // namespace gameserver
