#include "gameserver/town/Settlement.h"

#include "engine/value/Json.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Club.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Letter.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/people/PenFriends.h"
#include "gameserver/people/PieceGifts.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/town/ClubWeek.h"
#include "gameserver/town/Collections.h"
#include "gameserver/town/Leaderboard.h"
#include "gameserver/town/Puzzles.h"
#include "gameserver/town/Seasons.h"
#include "gameserver/town/Tournament.h"
#include "gameserver/town/Tracks.h"
#include "gameserver/town/WrongClock.h"

#include <algorithm>
#include <iterator>

namespace gameserver {

using engine::Value;

namespace {

void sendPrizeOfPlace(const Command &command, const Run &run);

// What is done for the player when a run of that type begins or ends. It must not refuse. It may come in the middle of
// a game, whose report would take newly paid coins off again: send those in a Letter.
struct Step {
    EventType type;
    void (*take)(const Command &command, const Run &run);
};

const std::vector<Step> beginnings{
    {EventType::ClubCollection, ClubWeek::catchUpOnCups},
    {EventType::PlayerCollection, collections::begin},
    {EventType::Puzzle, collections::begin},
};

// For a run that a wrong clock had ended, and that goes on.
const std::vector<Step> resumptions{
    {EventType::PlayerCollection, collections::resume},
};

const std::vector<Step> endings{
    {EventType::ClubCollection, ClubWeek::awardCups},
    {EventType::ClubCollection, ClubWeek::awardMedal},
    {EventType::PlayerCollection, collections::sendUnclaimedPayouts},
    {EventType::SoloTournament, tournament::sendResult},
    {EventType::SoloTournament, tournament::sendUnclaimedLevelGifts},
    {EventType::Puzzle, puzzles::sendUnclaimedReward},
    {EventType::Any, sendPrizeOfPlace},
};

// For types whose group of "tiered_rewards" has rows by "Rank". In a club event every member gets it.
void sendPrizeOfPlace(const Command &command, const Run &run) {
    const Entry entry(command, run);
    if (entry.score() <= 0)
        return;
    const std::int64_t rank = Leaderboard(entry).rank();
    for (const auto [id, prize] : command.tables.rows("tiered_rewards")) {
        const std::int64_t first = prize["cohort_min"].integer(), last = std::max(first, prize["cohort_max"].integer());
        const bool isOfRun = prize["group_id"] == entry.type["reward_id"] && prize["cohort_method"].text() == "Rank";
        if (!isOfRun || rank < first || rank > last)
            continue;
        if (const auto unpaid = takePrizeOfPlace(command, run, prize["payout"]))
            Letter{.body = keyOf(LetterText::Place), .words = {{"rank", rank}}, .attachment = *unpaid, .time = run.end}
                .post(command);
        return;
    }
}

void take(const std::vector<Step> &steps, const Command &command, const Run &run) {
    for (const Step &step : steps)
        if (step.type == run.type || step.type == EventType::Any)
            step.take(command, run);
}

void endRuns(const Command &command) {
    std::vector<Run> over;
    for (Row *open : command.rows.all("server", command.player, "open_runs")) {
        const auto run = command.calendar.find(open->number("run"));
        if (run && command.now < run->end)
            continue;
        command.rows.remove(*open);
        if (run) // or it was taken out of the calendar
            over.push_back(*run);
    }
    std::ranges::stable_sort(over, {}, &Run::end);
    for (const Run &run : over) {
        command.secret("ended_runs", std::to_string(run.id)).set("run", run.id);
        take(endings, command, run);
    }
}

void beginRuns(const Command &command) {
    for (const Run &run : command.calendar.running(command.now)) {
        Row &open = command.secret("open_runs", std::to_string(run.id));
        if (open.exists())
            continue;
        open.set("run", run.id);
        const bool hadEnded = command.secret("ended_runs", std::to_string(run.id)).exists();
        take(hadEnded ? resumptions : beginnings, command, run);
    }
}

// By this others see who is online. Not every request writes it.
void notePresence(const Command &command) {
    constexpr std::int64_t precision = 60;
    Row &user = command.user();
    const std::int64_t sinceLast = command.now - user.number("last_request");
    if (sinceLast <= -precision)
        pullBackWaits(command);
    if (std::abs(sinceLast) >= precision)
        user.set("last_request", command.now);
}

// Days are counted in UTC. A clock that is put back ends no streak, and one that was ahead doesn't, either: whoever
// leaves out a day may find that it was only the clock's.
void countDaysInARow(const Command &command) {
    Row &visits = command.secret("visits");
    const std::int64_t today = command.now / secondsOfDay;
    std::int64_t last = visits.number("day"), inARow = visits.number("in_a_row");
    if (today == last)
        return;
    if (today > last + 1) {
        visits.set("left_day", last).set("left_in_a_row", inARow);
    } else if (const std::int64_t left = visits.number("left_day");
               today < last && (today == left || today == left + 1)) {
        last = left;
        inARow = visits.number("left_in_a_row");
    }
    if (today > last)
        inARow = today == last + 1 ? inARow + 1 : 1;
    visits.set("day", today).set("in_a_row", inARow);
    keepBest(command, Statistic::DaysInARow, visits.number("in_a_row"));
}

} // namespace

std::optional<Value> takePrizeOfPlace(const Command &command, const Run &run, const Value &prize) {
    Row &ended = command.secret("ended_runs", std::to_string(run.id));
    if (ended.number("prizes") > 0) // from before it was noted what they were
        return {};
    const bool isFirst = ended.value("paid").isNone();
    std::vector<Amount> paid = readAmounts(ended.value("paid"));
    const std::vector<Amount> unpaid = unpaidPart(readAmounts(prize), paid);
    if (unpaid.empty() && !isFirst)
        return {};
    std::ranges::copy(unpaid, std::back_inserter(paid));
    ended.set("paid", engine::json::encode(writeAmounts(paid)));
    return isFirst ? prize : Value(engine::json::encode(writeAmounts(unpaid)));
}

void settle(const Command &command) {
    notePresence(command);
    countDaysInARow(command);
    neighbours::moveIn(command);
    pieceGifts::settle(command); // one may complete a puzzle whose run is over since
    endRuns(command);
    collections::settleGoals(command);
    beginRuns(command);
    tournament::settleDailyLevels(command);
    seasons::settle(command);
    tracks::settle(command);
    Club::settle(command);
    friends::settle(command);
    penFriends::settle(command);
}

} // namespace gameserver
