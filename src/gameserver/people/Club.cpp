#include "gameserver/people/Club.h"

#include "engine/value/Unicode.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Friends.h"
#include "gameserver/people/Neighbours.h"

#include <algorithm>
#include <functional>
#include <map>
#include <set>

namespace gameserver {

namespace {

// The server's directories of all clubs. A row's key is what is looked up, and its column "club" the answer.
constexpr const char *names = "club_names";
constexpr const char *passcodes = "club_passcodes";
constexpr const char *welcomingClubs = "welcoming_clubs";

Row &entry(const Command &command, const char *directory, std::string_view key) {
    return command.rows.at({"server", 0, directory, engine::unicode::fold(key)});
}

void strike(const Command &command, const char *directory, std::string_view key) {
    if (Row &row = entry(command, directory, key); row.exists())
        command.rows.remove(row);
}

std::vector<std::int64_t> lookUp(const Command &command, const char *directory, std::string_view text,
                                 std::int64_t most) {
    std::vector<std::int64_t> ids;
    for (const std::string &key : command.rows.storedKeys({"server", 0, directory, engine::unicode::fold(text)}, most))
        ids.push_back(entry(command, directory, key).number("club"));
    return ids;
}

Row &userRow(const Command &command, std::int64_t player) {
    return command.rows.at({"user", player, "users", ""});
}

// Exists from the moment at which a player is sent away until that player's next request.
Row &dismissalOf(const Command &command, std::int64_t player) {
    return command.rows.at({"server", player, "dismissal", ""});
}

} // namespace

Club Club::own(const Command &command) {
    const Club club = of(command, command.player);
    Command::require(club.id != 0, "not in a club");
    return club;
}

Club Club::of(const Command &command, std::int64_t player) {
    return {command, userRow(command, player).number("alliance")};
}

Club Club::payingAt(const Command &command, std::int64_t player, std::int64_t end) {
    if (end <= command.now)
        if (const Row &dismissal = dismissalOf(command, player); end <= dismissal.number("time"))
            return {command, dismissal.number("club")};
    return of(command, player);
}

Club Club::found(const Command &command, const std::string &name, std::int64_t id) {
    // What was saved of a damaged file may have lost the count, and still hold the clubs.
    while (id == 0 || Club(command, id).exists())
        id = neighbours::highestId + command.rows.at({"server", 0, "clubs_founded", ""}).add("c", 1).number("c");
    const Club club(command, id);
    club.rename(name);
    club.info().set("id", id).set("description", "").set("join_rules", int(JoinRule::Closed));
    club.info().set("puzzle_completed_count", 0);
    club.setNews("", 0);
    return club;
}

bool Club::exists() const {
    return personal().exists();
}

Row &Club::row(std::string_view rowSet, std::string_view key) const {
    return command.rows.at({"alliance", id, std::string(rowSet), std::string(key)});
}

JoinRule Club::joinRule() const {
    return JoinRule(info().number("join_rules"));
}

const Row &Club::lastRecordOf(std::int64_t player) const {
    const Row &dismissal = dismissalOf(command, player);
    return dismissal.number("club") == id ? dismissal : member(player);
}

std::vector<Row *> Club::members() const {
    return command.rows.all("alliance", id, "members");
}

std::int64_t Club::freeSeats() const {
    return command.setting("alliance_size") - std::ssize(members());
}

engine::Value Club::rank(std::int64_t rank) const {
    return command.tables.rows("alliance_ranks")[std::to_string(rank)];
}

bool Club::hasRoomAt(std::int64_t wanted) const {
    const std::int64_t most = rank(wanted)["max_count"].integer();
    const auto holdsIt = [wanted](const Row *member) { return member->number("rank") == wanted; };
    return most == -1 || std::ranges::count_if(members(), holdsIt) < most;
}

void Club::admit(std::int64_t player, std::int64_t rank) const {
    Row &user = userRow(command, player).set("alliance", id);
    setRank(member(player).set("name", user.text("name")).set("last_active", command.now), rank);
    noteWhetherWelcoming();
}

void Club::dismiss(std::int64_t player) const {
    userRow(command, player).set("alliance", 0);
    Row &record = member(player);
    if (player != command.player && player > neighbours::highestId)
        dismissalOf(command, player)
            .set("club", id)
            .set("time", command.now)
            .set("schedule_id", record.number("schedule_id"))
            .set("event_score", record.number("event_score"));
    command.rows.remove(record);
    if (members().empty())
        dissolve();
    noteWhetherWelcoming();
}

void Club::dissolve() const {
    strike(command, names, info().text("name"));
    strike(command, passcodes, personal().text("passcode"));
    info().set("join_rules", int(JoinRule::Closed));
    command.rows.remove(personal());
}

void Club::setRank(Row &member, std::int64_t rank) const {
    member.set("rank", rank).set("rank_time", command.now);
}

void Club::rename(const std::string &name) const {
    if (exists())
        strike(command, names, info().text("name"));
    info().set("name", name);
    entry(command, names, name).set("club", id);
}

void Club::setJoinRule(JoinRule rule) const {
    info().set("join_rules", int(rule));
    noteWhetherWelcoming();
}

void Club::setPasscode(const std::string &passcode) const {
    strike(command, passcodes, personal().text("passcode"));
    personal().set("passcode", passcode);
    entry(command, passcodes, passcode).set("club", id);
}

void Club::setNews(const std::string &news, std::int64_t author) const {
    const bool isNone = news.empty() || news == "0"; // which is how the game knows none
    personal()
        .set("description_private", isNone ? "0" : news)
        .set("description_private_author", isNone ? 0 : author)
        .set("description_private_timestamp", isNone ? 0 : command.now);
}

void Club::noteWhetherWelcoming() const {
    if (joinRule() == JoinRule::Open && freeSeats() > 0)
        entry(command, welcomingClubs, std::to_string(id)).set("club", id);
    else
        strike(command, welcomingClubs, std::to_string(id));
}

void Club::updateNeighbours() const {
    for (Row *member : members())
        if (const std::int64_t who = member->number("userid"); who <= neighbours::highestId)
            member->set("last_active", neighbours::lastSeen(command, who));
}

void Club::send() const {
    updateNeighbours();
    if (id == command.user().number("alliance")) {
        command.rows.refresh("alliance", id);
        friends::show(command, personal().number("description_private_author"));
    } else {
        for (const char *rowSet : {"alliances", "members", "trophies"})
            command.rows.refresh("alliance", id, rowSet);
    }
    for (const Row *member : members())
        friends::show(command, member->number("userid"));
}

std::int64_t Club::withName(const Command &command, std::string_view name) {
    return entry(command, names, name).number("club");
}

std::int64_t Club::withPasscode(const Command &command, std::string_view passcode) {
    return entry(command, passcodes, passcode).number("club");
}

std::vector<std::int64_t> Club::search(const Command &command, std::string_view text, std::int64_t most) {
    return lookUp(command, names, text, most);
}

std::vector<std::int64_t> Club::welcoming(const Command &command, std::int64_t most) {
    constexpr std::int64_t mostCompared = 1000; // each is counted
    std::vector<std::int64_t> ids = lookUp(command, welcomingClubs, "", mostCompared);
    if (std::ssize(ids) <= most)
        return ids;
    std::map<std::int64_t, std::int64_t> sizes;
    for (const std::int64_t id : ids)
        sizes[id] = command.rows.countStored({"alliance", id, "members", ""});
    std::vector<std::int64_t> bySize = ids;
    std::ranges::stable_sort(bySize, std::greater(), [&](std::int64_t id) { return sizes[id]; });
    const std::set<std::int64_t> largest(bySize.begin(), bySize.begin() + most);
    std::erase_if(ids, [&](std::int64_t id) { return !largest.contains(id); });
    return ids;
}

void Club::settle(const Command &command) {
    constexpr int precision = 60; // of "last_active", so that not every request writes
    Row &user = command.user();
    if (Row &dismissal = dismissalOf(command, command.player); dismissal.exists()) {
        command.rows.remove(dismissal);
        command.rows.show(user);
    }
    Row &member = of(command, command.player).member(command.player);
    if (member.exists() &&
        (std::abs(command.now - member.number("last_active")) >= precision || member.text("name") != user.text("name")))
        member.set("last_active", command.now).set("name", user.text("name"));
}

} // namespace gameserver
