// What all live events have in common: the calendar, joining, scores and leaderboards.
#include "contract/EventPhase.h"
#include "engine/value/Convert.h"
#include "gameserver/Limits.h"
#include "gameserver/commands/Command.h"
#include "gameserver/commands/Handlers.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/town/Leaderboard.h"
#include "gameserver/town/Tiers.h"

#include <algorithm>
#include <cmath>

namespace gameserver {

using engine::ValueList;
using engine::ValueMap;

namespace {

// --- The calendar ---

// The game counts the last second as part of an event.
std::int64_t lastSecond(const Run &run) {
    // `run.end` is the first second after the run, so one that ends at 2000 is told to the game as
    // ending at 1999.
    return run.end - 1;
}

// The caller chooses the phase, because `sendCalendar` may call a coming run Running.
// `join_cutoff_time` carries the run's end as it is, one second more than `end_time`.
ValueMap describe(const Run &run, EventPhase::Phase phase) {
    return {{"id", run.id},
            {"type", int(run.type)},
            {"subtype", run.subtype},
            {"theme", run.theme},
            {"scheduler_id", run.id},
            {"start_time", run.start},
            {"end_time", lastSecond(run)},
            {"join_cutoff_time", run.end},
            {"phase", phase}};
}

// The game takes up an announced event a minute after its start. A type without promotion is sent a day ahead as
// running instead: the game then starts it on the second, and one tournament follows the other without a gap.
void sendCalendar(Command &command) {
    ValueList events, joins;
    for (const Run &run : command.calendar.running(command.now)) {
        events.add(describe(run, EventPhase::Running));
        // Only a run that is on now can add to the joins; the coming ones below are sent without
        // an entry.
        if (const Entry entry(command, run); entry.exists())
            joins.add(entry.describe());
    }
    for (const Run &run : command.calendar.coming(command.now)) {
        // With a `promo_time` of 3600, a run starting in 4000 seconds is left out and one starting
        // in 3600 is sent as Scheduled. With 0, the limit is `secondsOfDay` and the phase is
        // Running.
        const std::int64_t promotion = command.tables.cell("events", int(run.type), "promo_time").integer();
        if (run.start - command.now <= (promotion > 0 ? promotion : secondsOfDay))
            events.add(describe(run, promotion > 0 ? EventPhase::Scheduled : EventPhase::Running));
    }
    command.answer("events", events);
    command.answer("joins", joins);
}

// Finds the run whether or not it is on, so `join` and `updateScore` check `isOn` themselves
// before they change anything.
Run runWithId(const Command &command, std::string_view parameter) {
    const auto run = command.calendar.find(command.number(parameter));
    Command::require(run.has_value(), "no such event");
    return *run;
}

Entry entryOfType(const Command &command, std::string_view parameter) {
    return {command, command.running(EventType(command.number(parameter)))};
}

void sendEvent(Command &command) {
    const Run run = runWithId(command, "eventID");
    // The start alone decides here. A coming run is Scheduled even if its type has no promotion,
    // unlike in `sendCalendar`.
    command.answer("event", describe(run, command.now < run.start ? EventPhase::Scheduled : EventPhase::Running));
}

// --- Taking part ---

void join(Command &command) {
    const Entry entry(command, runWithId(command, "eventId"));
    Command::require(entry.run.isOn(command.now), "no such event is running");
    // An entrant of zero means that there is nobody to enter: the player has no club to play for.
    Command::require(entry.entrant, "not in a club");
    // The requirement holds for the first join only. Whoever has an entry may send the command
    // again and gets it described, even if the condition is no longer met.
    Command::require(entry.exists() || Condition(entry.type["join_req"]).isMet(command), "not reached");
    entry.join();
    command.answer("joined", "1");
    command.answer("join", entry.describe());
}

void updateScore(Command &command) {
    const Entry entry(command, runWithId(command, "eventId"));
    Command::require(entry.run.isOn(command.now), "no such event is running");
    Command::require(entry.exists(), "not joined");
    // The score is never read from the request. For this method it is worked out from the
    // condition in `scoring`; for the others the entry is only reported as it stands.
    if (entry.type["scoring_method"].text() == "MML")
        entry.setScore(Condition(entry.type["scoring"]).progress(command));
    command.answer("join", entry.describe());
}

// --- Leaderboards ---

// Ascending.
std::vector<std::int64_t> friendsOf(const Command &command) {
    std::vector<std::int64_t> friends;
    for (const Row *friendship : command.rows.all("user", command.player, "friends"))
        if (friendship->text("state") == "Friend")
            friends.push_back(friendship->number("userid"));
    // `sendLeaders` looks entrants up by binary search, which gives wrong answers on an unsorted
    // list.
    std::ranges::sort(friends);
    return friends;
}

// "eventId" is a run, or else a type, which stands for its latest run.
Run runAskedFor(const Command &command, std::string_view isType) {
    if (!command.has(isType) || command.number(isType) == 0)
        return runWithId(command, "eventId");
    // Here "eventId" holds the number of a type. A missing or zero flag has already sent the
    // request down the other way, where it is the id of a run.
    const auto run = command.calendar.latest(EventType(command.number("eventId")), command.now);
    Command::require(run.has_value(), "no such event");
    return *run;
}

void sendTiers(Command &command) {
    const Leaderboard board({command, runAskedFor(command, "idIsType")});
    // Without the flag the friends are not looked up at all, and the tiers are described with an
    // empty list.
    const auto friends = command.number("includeFriendData") ? friendsOf(command) : std::vector<std::int64_t>();
    command.answer("result", Tiers(board).describe(board.own().points, friends));
}

// Takes the scores as its own copy, because it cuts them. The cut comes before `in_top` is
// counted, so that tells whether the player is among the lines sent; "me" brings the player's line
// either way.
void answerTop(Command &command, const Leaderboard &board, std::vector<Score> scores, std::int64_t amount) {
    // The clamp has to come before the cast: an amount of -5 would turn into a huge unsigned
    // number, but so gives no lines. The `min` keeps `resize` from adding blank scores: an amount
    // of 50 with 30 scores leaves 30.
    scores.resize(
        std::min(scores.size(), std::size_t(std::clamp<std::int64_t>(amount, 0, limits::linesOfLeaderboard))));
    ValueList lines;
    for (const Score &score : scores)
        lines.add(board.show(score));
    command.answer("scores", lines);
    command.answer("in_top", std::ranges::count(scores, board.own().entrant, &Score::entrant));
    command.answer("me", board.show(board.own()));
}

// "offset" counts runs back, whatever its sign.
void sendLeaders(Command &command) {
    // The latest run of the same type as of one second before this one's start, which is the run
    // before it.
    const auto before = [&](const Run &run) { return command.calendar.latest(run.type, run.start - 1); };
    const std::int64_t back = std::abs(command.number("offset"));
    // This also bounds the loop below, which searches the calendar at every step.
    Command::require(back <= limits::pastLeaderboards, "too long ago");
    Run run = runAskedFor(command, "byType");
    std::int64_t later = -1;
    for (std::int64_t step = 0; step < back; ++step) {
        Command::require(before(run).has_value(), "too long ago");
        // `exchange` steps back to the earlier run and hands out the one just left, whose id
        // becomes the next event. From run 9 after 8 and 7, an offset of -2 ends at 7 with 8 as
        // the next; an offset of 0 leaves -1.
        later = std::exchange(run, *before(run)).id;
    }
    // At the limit no earlier run is named, since one more step back would be refused.
    command.answer("prev_event_id", back < limits::pastLeaderboards && before(run) ? before(run)->id : -1);
    command.answer("next_event_id", later);
    command.answer("endTime", lastSecond(run));

    const Leaderboard board({command, run});
    std::vector<Score> scores = board.all();
    // Friends are picked out before `answerTop` cuts the list, so "amount" counts friends and not
    // places on the whole board. The player is kept by name, and the capture fetches the friends
    // once for all scores.
    if (command.number("friendsOnly"))
        std::erase_if(scores, [&, friends = friendsOf(command)](const Score &score) {
            return score.entrant != command.player && !std::ranges::binary_search(friends, score.entrant);
        });
    answerTop(command, board, std::move(scores), command.number("amount"));
}

void sendRoom(Command &command) {
    const Leaderboard board(entryOfType(command, "event_type"));
    // No amount is read from the request here; the limit itself is passed.
    answerTop(command, board, board.all(), limits::linesOfLeaderboard);
    command.answer("league", board.entry.league()["league_id"].integer());
}

// The way from the player's rank before the points to the rank now. Of a long way only both ends are shown.
void sendClimb(Command &command) {
    constexpr std::int64_t beside = 8; // lines above and below each end
    const Leaderboard board(entryOfType(command, "eventType"));
    const std::int64_t score = board.own().points;
    const auto reported = engine::convert::parseNumber(command.text("pointsEarned")); // a decimal, such as "1.2E+07"
    // Not-a-number would pass through the clamp below, and its cast to an integer is undefined, so
    // it is refused first.
    Command::require(reported && std::isfinite(*reported), "broken form: pointsEarned");
    // The clamp keeps the earlier score between 0 and the present one. With 500 points now, a
    // reported 120 gives 380, and a reported 900 gives 0.
    const std::int64_t earlier = score - std::int64_t(std::clamp(*reported, 0.0, double(score)));

    const std::int64_t from = board.rankWith(earlier), to = board.rank();
    ValueList lines;
    std::int64_t place = 0;
    // Places count from 1 in the board's order. A climb from 40 to 12 shows places 4 to 20 and 32
    // to 48; where the two stretches overlap, a line is still added only once.
    for (const Score &one : board.all())
        if (++place; std::abs(place - from) <= beside || std::abs(place - to) <= beside) {
            ValueMap line = board.show(one);
            // The line's whole points, not a difference between two scores.
            line.set("delta", one.points);
            lines.add(line);
        }
    const ValueMap own = board.show(board.own());
    command.answer("scores", lines);
    command.answer("prevScore", earlier);
    command.answer("currentScore", score);
    command.answer("objectId", own["objectid"]);
    command.answer("name", own["name"]);
}

void sendSum(Command &command) {
    const Entry entry = entryOfType(command, "eventType");
    // The stored scores of this run and the neighbours' total are added up at each request.
    command.answer("globalScore", command.rows.sumOfScores(entry.run.id) + neighbours::total(entry));
}

// --- Tournaments outside the calendar, of which this server has none ---

// The game asks for them whenever it opens its lobby.
void sendNoTournaments(Command &command) {
    // This call has to stay although there is nothing to send: the request is the sign that the
    // lobby was opened.
    friends::meetInLobby(command);
    command.answer("tournaments", ValueList());
    command.answer("joins", ValueList());
}

void refuseTournament(Command &) {
    throw Refusal("no such tournament");
}

} // namespace

// Handlers that only look things up are entered as `Effect::Reads`. `updateScore`, which may set a
// score, names no effect and takes the default.
static const Handlers handlers{
    {"EventSync", sendCalendar, Effect::Reads},
    {"EventSingleUpdate", sendEvent, Effect::Reads},
    {"EventJoin", join, Effect::Notes},
    {"EventScoreUpdate", updateScore},
    {"EventTierInfo", sendTiers, Effect::Reads},
    {"EventLeaders", sendLeaders, Effect::Reads},
    {"RoomTournamentInfo", sendRoom, Effect::Reads},
    {"EventAnimatedLeaderboard", sendClimb, Effect::Reads},
    {"SumGlobalEventDelta", sendSum, Effect::Reads},
    {"Tournament1Sync", sendNoTournaments, Effect::Notes},
    {"Tournament1Info", refuseTournament},
    {"Tournament1Join", refuseTournament},
};

} // namespace gameserver
