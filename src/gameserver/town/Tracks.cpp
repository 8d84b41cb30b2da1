/*
 * Follows each player through the reward tracks of the runs that are on. Settling leaves the runs
 * that are over, sending unclaimed rewards by letter, and then takes up the new ones; games add
 * items in between, and claims pay up to a target. What is collected lies in the entrant's row,
 * which is the club's in a club event, while claims stay with the player. These rows belong to a
 * track and not to a run, so a run has to be left before the next one of the same track resets
 * them.
 */
#include "gameserver/town/Tracks.h"

#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Letter.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/town/Entry.h"

#include <algorithm>

namespace gameserver::tracks {

using engine::Value;
using engine::ValueList;
using engine::convert::toText;

namespace {

// None for a run without one.
Value trackOf(const Command &command, const Run &run) {
    const Value id = command.tables.cell("events", int(run.type), "reward_milestones");
    return id.integer() > 0 ? command.tables.rows("reward_milestones")[toText(id)] : Value();
}

// The player's own, also in a club event: each member claims.
Row &claimsOf(const Command &command, const Value &track) {
    return command.row("reward_milestones", toText(track["id"]));
}

Row &rowOfEntrant(const Entry &entry, const std::string &rowSet, const std::string &key) {
    return entry.command.rows.at({entry.isOfClub ? "alliance" : "user", entry.entrant, rowSet, key});
}

// A club's members among the neighbours do their share.
std::int64_t collectedByClub(const Entry &entry) {
    // Entrant 0 stands for no club and has collected nothing.
    return entry.entrant ? entry.score() + neighbours::scores(entry)[entry.entrant] : 0;
}

// Adds to the entrant's counted row. If that still counts another run, it is first set to the score in this one.
void collect(const Entry &entry, const Value &track, std::int64_t items) {
    // Only the first amount names the row and column that are filled; further ones are ignored
    // here.
    const std::vector<Amount> counted = readAmounts(track["progress_ml"]);
    if (counted.empty() || entry.entrant == 0)
        return;
    Row &collected = rowOfEntrant(entry, counted[0].rowSet, counted[0].rowKey);
    // The start time tells which run the row counts. On a mismatch the old run's count is
    // overwritten, not added to.
    if (Row &state = rowOfEntrant(entry, "reward_milestones", toText(track["id"]));
        state.number("start_time") != entry.run.start) {
        state.set("start_time", entry.run.start);
        collected.set(counted[0].column, entry.score());
    }
    // A club's count is computed afresh each time, as the neighbours' share grows without a call
    // to this function. The new items must not be in the entry's score yet, or they would count
    // twice.
    if (entry.isOfClub)
        collected.set(counted[0].column, collectedByClub(entry));
    collected.add(counted[0].column, items);
}

bool isOfTrack(const Value &row, const Value &track) {
    // A track can borrow the targets of other groups; with an empty list it has those under its
    // own id. Both sides are compared as text, so the number 7 matches "7".
    const ValueList groups = readJson(track["target_overrides"].text()).list();
    const auto isItsGroup = [&](const Value &group) { return toText(group) == toText(row["reward_milestone"]); };
    return groups.empty() ? isItsGroup(track["id"]) : std::ranges::any_of(groups, isItsGroup);
}

// How many targets of that row lie at or below the progress.
std::int64_t targetsUpTo(const Value &row, std::int64_t progress) {
    // With a first target of 100, a step of 50 and a highest of 300, a progress of 220 gives (220
    // - 100) / 50 + 1 = 3: the targets 100, 150 and 200. A progress of 1000 is capped to 300 and
    // gives 5. Without a step there is just the first target.
    const std::int64_t first = row["target"].integer(), step = row["loop_target"].integer();
    if (const std::int64_t highest = row["target_max"].integer(); highest > 0)
        progress = std::min(progress, highest);
    return progress < first ? 0 : step > 0 ? (progress - first) / step + 1 : 1;
}

// Marks all targets up to there as claimed. Gives back what the new ones pay, with equal things added up.
ValueList takeRewards(const Command &command, const Value &track, std::int64_t upTo) {
    Row &claims = claimsOf(command, track);
    std::vector<Amount> sums;
    for (const auto [id, row] : command.tables.rows("reward_milestone_targets")) {
        // The difference of two counts leaves out what was paid before. With the targets 100, 150
        // and 200, a last claim at 120 and a new one at 220 it is 3 - 1 = 2.
        const std::int64_t times = targetsUpTo(row, upTo) - targetsUpTo(row, claims.number("last_claim"));
        if (times <= 0 || !isOfTrack(row, track))
            continue;
        for (Amount amount : readAmounts(row["payout"])) {
            amount.count *= times;
            if (const auto same = std::ranges::find_if(sums, std::bind_front(&Amount::isOfSameKind, amount));
                same != sums.end())
                same->count += amount.count;
            else
                sums.push_back(amount);
        }
    }
    // The mark moves only when something is paid, and so only upwards. A lower or repeated request
    // leaves it alone, and no target can be paid again.
    if (!sums.empty())
        claims.set("last_claim", upTo).set("last_claim_time", command.now);
    return writeAmounts(sums);
}

// Also asked for runs without a track: their empty value isn't active, so the requirement isn't
// looked at.
bool isOpen(const Command &command, const Value &track) {
    return track["active"].integer() == 1 && Condition(track["req_ml"]).isMet(command);
}

// What the player had claimed of that run on leaving it.
Row &keptClaims(const Command &command, const Run &run) {
    // Kept under the run's id, because the claims row of the track is reset when another run is
    // taken up.
    return command.secret("track_claims", std::to_string(run.id));
}

void takeUp(const Command &command, const Run &run, const Value &track) {
    collect(Entry(command, run), track, 0);
    // Starts from what was claimed of this very run before: nothing for a new one, the old mark
    // for one that is on again, so that its rewards aren't paid twice.
    claimsOf(command, track)
        .set("last_claim", keptClaims(command, run).number("last_claim"))
        .set("last_claim_time", command.now);
}

// Tells the player what club mates have collected meanwhile, or how far a new club is. What the player could have
// claimed in a club stays "reached" after leaving it.
void catchUpWithClub(const Entry &entry, const Value &track, Row &told) {
    const std::int64_t collected = collectedByClub(entry);
    if (told.number("club") == entry.entrant && told.number("collected") == collected)
        return;
    told.set("club", entry.entrant).set("collected", collected);
    // Someone who saw 80 in one club and joins another with 30 has 30 collected but still 80
    // reached.
    told.set("reached", std::max(told.number("reached"), collected));
    collect(entry, track, 0);
}

void leave(const Command &command, const Run &run, std::int64_t reached) {
    const Value track = trackOf(command, run);
    if (!isOpen(command, track))
        return;
    // Another member may have begun the club's next run by now.
    const Entry entry(command, run);
    // For a club the progress comes from the entry and the highest count seen, not from the shared
    // row. The player's own row still holds this run, as nothing newer has been taken up yet.
    const ValueList reward = takeRewards(command, track,
                                         entry.isOfClub ? std::max(collectedByClub(entry), reached)
                                                        : Condition(track["progress_ml"]).progress(command));
    if (const std::int64_t claimed = claimsOf(command, track).number("last_claim"); claimed > 0)
        keptClaims(command, run).set("last_claim", claimed);
    // A run can also be off because the clock went back before its end; the letter is then dated
    // now instead of in the future.
    if (!reward.empty())
        Letter{.body = keyOf(LetterText::TrackRewards),
               .attachment = engine::json::encode(reward),
               .time = std::min(run.end, command.now)}
            .post(command);
}

} // namespace

void settle(const Command &command) {
    // This loop must come first: taking up a run overwrites the counts and claims from which the
    // ended one is paid.
    for (Row *open : command.rows.all("server", command.player, "open_tracks")) {
        const auto run = command.calendar.find(open->number("run"));
        if (run && run->isOn(command.now))
            continue;
        // Read before the row is removed. The removal also makes sure that a run is left just
        // once.
        const std::int64_t reached = open->number("reached");
        command.rows.remove(*open);
        if (run)
            leave(command, *run, reached);
    }
    for (const Run &run : command.calendar.running(command.now))
        if (const Value track = trackOf(command, run); track.isMap()) {
            if (Row &open = command.secret("open_tracks", std::to_string(run.id)); !open.exists()) {
                open.set("run", run.id);
                takeUp(command, run, track);
            } else if (const Entry entry(command, run); entry.isOfClub) {
                // The player's own runs need nothing here, since each game writes their count
                // directly.
                catchUpWithClub(entry, track, open);
            }
        }
}

void countGame(const Command &command, bool isWin) {
    for (const Run &run : command.calendar.running(command.now)) {
        const Value track = trackOf(command, run);
        if (!isOpen(command, track))
            continue;
        const Entry entry(command, run);
        const std::int64_t items = track[isWin ? "win_items" : "loss_items"].integer();
        // Collecting comes before the entry's own addition: a fresh or club count starts from the
        // entry's score and then adds the items itself.
        collect(entry, track, items);
        entry.add(items);
    }
}

void claim(Command &command) {
    const std::string_view ids = command.text("rewardMilestoneType");
    // Of a list such as "12,15" the first id counts; without a comma it is the whole text.
    const Value track = command.tables.rows("reward_milestones")[ids.substr(0, ids.find(','))];
    const std::int64_t target = command.number("claimTarget");
    Command::require(isOpen(command, track), "no such track is open");
    Command::require(target <= Condition(track["progress_ml"]).progress(command), "not reached");
    // Marks the targets as claimed before they are paid. Asking again for the same target gives an
    // empty list and is refused below.
    const ValueList reward = takeRewards(command, track, target);
    Command::requireUnclaimed(!reward.empty(), "nothing is waiting");
    command.pay(readAmounts(reward));
    command.answer("paidout", engine::json::encode(reward));
}

} // namespace gameserver::tracks
