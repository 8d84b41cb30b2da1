#include "gameserver/town/ClubWeek.h"

#include "gameserver/commands/Command.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/protocol/Form.h"
#include "gameserver/town/Leaderboard.h"

#include <algorithm>

namespace gameserver {

using engine::Value;

namespace {

// So far back a town that nobody has visited catches up on its cups.
constexpr int weeksRemembered = 8;

// The last entry of a day's list holds for all further completions, and the last day to the end.
std::int64_t pointsOf(const Command &command, const Run &run, std::int64_t earlierCompletions) {
    Value today;
    for (const auto [id, day] : command.tables.rows("club_collection_points")) {
        today = day;
        if (day["cut_off"].integer() >= command.now - run.start)
            break;
    }
    const engine::ValueList points = readJson(today["points"].text()).list();
    return points.empty() ? 0 : points[std::min(std::size_t(earlierCompletions), points.size() - 1)].integer();
}

// Of the rows of "trophies" in that catalog, those that the place earns. A wrong clock can end a week early: then its
// best place holds, and what a worse one has brought goes back. `given` notes them; a "time" there is from before, and
// means all.
void giveTrophies(const Command &command, Row &given, RowPlace cabinet, std::string_view catalog, std::int64_t place) {
    if (given.number("time") > 0)
        return;
    const auto markOf = [&](std::string_view id) { return std::to_string(cabinet.id) + "|" + std::string(id); };
    const engine::ValueMap trophies = command.tables.rows("trophies");
    for (const auto [id, trophy] : trophies)
        if (given.number(markOf(id)) > 0)
            place = std::min(place, trophy["last_place"].integer());
    for (const auto [id, trophy] : trophies) {
        const bool isGiven = given.number(markOf(id)) > 0;
        const bool isEarned = trophy["catalog"].text() == catalog && trophy["first_place"].integer() <= place &&
                              place <= trophy["last_place"].integer();
        if (isEarned == isGiven)
            continue;
        given.set(markOf(id), int(isEarned));
        cabinet.key = id;
        Row &held = command.rows.at(cabinet).set("type", trophy["id"]).add("amount", isEarned ? 1 : -1);
        if (held.number("amount") <= 0)
            command.rows.remove(held);
    }
}

// Those that a week has given to the clubs.
Row &cupsOf(const Command &command, const Run &week) {
    return command.rows.at({"server", 0, "club_cups", std::to_string(week.id)});
}

// What a member had done in a run when the clock left it: the row that the game reads has room for one run.
Row &leftCounters(const Club &club, std::int64_t member, std::int64_t run) {
    return club.command.rows.at(
        {"server", member, "club_counters", std::to_string(run) + "|" + std::to_string(club.id)});
}

} // namespace

ClubWeek::ClubWeek(const Command &command)
    : command(command), club(Club::own(command)), entry(command, command.running(EventType::ClubCollection)) {}

ClubWeek::ClubWeek(const Command &command, const Run &run, std::int64_t member)
    : command(command), club(Club::of(command, member)), entry(command, run, member) {}

Row &ClubWeek::counters(std::int64_t member) const {
    Row &row = club.member(member);
    const std::int64_t former = row.number("schedule_id");
    if (former == entry.run.id)
        return row;
    const Row &present = leftCounters(club, member, entry.run.id);
    for (const char *counter :
         {"draws", "collection_completions", "claim_count", "event_score", "event_first_completion"}) {
        if (former && member > neighbours::highestId) // theirs follow from the clock
            leftCounters(club, member, former).set(counter, row.number(counter));
        row.set(counter, present.number(counter));
    }
    return row.set("schedule_id", entry.run.id);
}

void ClubWeek::score(std::int64_t points) const {
    counters(command.player).add("event_score", points);
    entry.add(points);
}

void ClubWeek::countCompletion() const {
    Row &member = counters(command.player);
    const std::int64_t points = pointsOf(command, entry.run, member.number("claim_count"));
    if (member.number("collection_completions") == 0)
        member.set("event_first_completion", command.now);
    member.add("collection_completions", 1).add("claim_count", 1);
    score(points);
}

// A neighbour draws a card for each point, and has a collection together with each "score_step".
void ClubWeek::updateNeighbours() const {
    const std::int64_t step = std::max<std::int64_t>(entry.type["score_step"].integer(), 1);
    for (const Row *member : club.members()) {
        const std::int64_t who = member->number("userid");
        const std::int64_t draws = who <= neighbours::highestId ? neighbours::progress(entry, who) : 0;
        if (draws == 0)
            continue;
        const std::int64_t completions = draws / step;
        Row &row = counters(who).set("draws", draws).set("event_score", completions * step);
        row.set("collection_completions", completions).set("claim_count", completions);
        if (completions > 0 && row.number("event_first_completion") == 0)
            row.set("event_first_completion", entry.run.start + (command.now - entry.run.start) * step / draws);
    }
}

void ClubWeek::awardCups(const Command &command, const Run &run) {
    Row &given = cupsOf(command, run);
    const Leaderboard board({command, run});
    for (const Score &club : board.all())
        if (club.points > 0)
            giveTrophies(command, given, {"alliance", club.entrant, "trophies", ""}, "Alliance", board.rankOf(club));
}

void ClubWeek::catchUpOnCups(const Command &command, const Run &run) {
    auto week = command.calendar.latest(run.type, run.start - 1);
    for (int i = 0; week && i < weeksRemembered; ++i, week = command.calendar.latest(run.type, week->start - 1))
        if (!cupsOf(command, *week).exists())
            awardCups(command, *week);
}

void ClubWeek::awardMedal(const Command &command, const Run &run) {
    const Club club = Club::payingAt(command, command.player, run.end);
    const Row &last = club.lastRecordOf(command.player);
    const Row &member = last.number("schedule_id") == run.id ? last : leftCounters(club, command.player, run.id);
    if (member.number("event_score") > 0)
        giveTrophies(command, command.secret("club_medals", std::to_string(run.id)),
                     {"user", command.player, "trophies", ""}, "User", Leaderboard({command, run}).rank());
}

} // namespace gameserver
