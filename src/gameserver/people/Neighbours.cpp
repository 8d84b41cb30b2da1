#include "gameserver/people/Neighbours.h"

#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "gameserver/commands/Command.h"
#include "gameserver/people/Club.h"
#include "gameserver/rules/Statistics.h"
#include "gameserver/town/Entry.h"

#include <algorithm>

namespace gameserver {

using engine::Value;

namespace {

// From 0 to below 1, and always the same for the same three numbers. Seeding a Random would take a hundred times as
// long.
double chance(std::int64_t run, std::int64_t neighbour, std::int64_t question) {
    std::uint64_t bits = 0;
    for (const std::int64_t number : {run, neighbour, question}) {
        bits = (bits + std::uint64_t(number) + 1) * 0x9e3779b97f4a7c15;
        bits = (bits ^ bits >> 31) * 0xd6e8feb86659fd93;
        bits ^= bits >> 32;
    }
    return double(bits >> 11) / double(std::uint64_t(1) << 53);
}

// A run has so many turns, and a neighbour may score at some moment of each. The first is at the start, so that no
// leaderboard is empty.
std::int64_t progressOf(const Value &neighbour, const Entry &entry) {
    constexpr int turns = 48;
    const Run &run = entry.run;
    const auto luck = [id = neighbour["id"].integer(), &run](int question) { return chance(run.id, id, question); };
    const double form = 0.6 + 0.8 * luck(2 * turns); // there are good days and bad ones
    const double usual = entry.type["neighbour_score"].number() * neighbour["zeal"].number() / 100;
    const double passed = turns * double(entry.command.now - run.start) / double(run.end - run.start);
    double played = 0;
    for (int turn = 0; turn < turns; ++turn)
        if ((turn == 0 ? 0 : turn + luck(turn)) <= passed)
            played += 2 * luck(turns + turn);
    return std::int64_t(usual * form * played / turns);
}

std::int64_t scoreOf(const Value &neighbour, const Entry &entry) {
    const std::int64_t step = std::max<std::int64_t>(entry.type["score_step"].integer(), 1);
    return progressOf(neighbour, entry) / step * step;
}

std::int64_t entrantOf(const Value &neighbour, const Entry &entry) {
    return neighbour[entry.isOfClub ? "alliance" : "id"].integer();
}

// Each room of each run has other neighbours.
std::vector<Value> inRoomOf(const Entry &entry) {
    std::vector<Value> seated;
    for (const auto [id, neighbour] : entry.command.tables.rows("neighbours"))
        seated.push_back(neighbour);
    if (const auto seats = entry.seatsOfNeighbours(); seats && *seats < std::ssize(seated)) {
        std::ranges::sort(seated, {}, [&entry, room = entry.room()](const Value &neighbour) {
            return chance(entry.run.id, neighbour["id"].integer(), -room);
        });
        seated.resize(std::size_t(*seats));
    }
    return seated;
}

// Unless it says something else by now.
void translate(Row &row, std::string_view column, const Value &cell, std::string_view language) {
    const std::string said = row.text(column);
    for (const auto [code, text] : engine::json::decode(cell.text()).map())
        if (text.text() == said)
            return void(row.set(column, translated(cell, language)));
}

void foundClub(const Command &command, const Value &plan) {
    const std::string language = command.user().text("lang");
    const Club club = Club::found(command, std::string(plan["name"].text()), plan["id"].integer());
    club.info().set("description", translated(plan["description"], language));
    club.setPasscode(engine::convert::toText(plan["passcode"]));
    club.setNews(std::string(translated(plan["news"], language).text()), plan["news_author"].integer());
    club.setJoinRule(JoinRule(plan["join_rules"].integer()));
}

// One who was sent away is back the next day, if a seat is free.
void joinClub(const Command &command, const Value &neighbour) {
    const std::int64_t id = neighbour["id"].integer();
    const Club present = Club::of(command, id), club(command, neighbour["alliance"].integer());
    if (present.id == club.id)
        return;
    if (present.id)
        present.dismiss(id);
    if (const Value plan = command.tables.privateRows("clubs")[std::to_string(club.id)]; plan.isMap() && !club.exists())
        foundClub(command, plan);
    std::int64_t rank = std::max(neighbour["rank"].integer(), lowestClubRank);
    while (rank > lowestClubRank && !club.hasRoomAt(rank))
        --rank;
    if (club.exists() && club.freeSeats() > 0)
        club.admit(id, rank);
}

} // namespace

void neighbours::moveIn(const Command &command) {
    const auto table = command.tables.all().find("neighbours");
    if (table == command.tables.all().end())
        return;
    Row &done = command.rows.at({"server", 0, "neighbours", ""});
    const std::int64_t today = command.now / secondsOfDay;
    if (done.text("hash") == table->second.hash && done.number("day") == today)
        return;
    done.set("hash", table->second.hash).set("day", today);
    for (const auto [id, neighbour] : table->second.rows) {
        Row &user = command.rows.at({"user", neighbour["id"].integer(), "users", ""});
        const std::int64_t club = user.number("alliance");
        for (const auto [column, usual] : command.tables.newPlayer()["users"][""].map())
            user.set(column, neighbour.map().has(column) ? neighbour[column] : usual);
        user.set("last_request", command.now).set("alliance", club);
        joinClub(command, neighbour);
    }
}

void neighbours::speak(const Command &command, std::string_view language) {
    for (const auto [id, plan] : command.tables.privateRows("clubs"))
        if (const Club club(command, plan["id"].integer()); club.exists()) {
            translate(club.info(), "description", plan["description"], language);
            translate(club.personal(), "description_private", plan["news"], language);
        }
}

std::int64_t neighbours::lastSeen(const Command &command, std::int64_t neighbour) {
    const std::int64_t zeal = std::max<std::int64_t>(command.tables.cell("neighbours", neighbour, "zeal").integer(), 3);
    const std::int64_t pause = 10 * secondsOfDay / (zeal * zeal) + 5 * 60;
    return command.now - (command.now + std::int64_t(chance(0, neighbour, 0) * double(pause))) % pause;
}

std::int64_t neighbours::statistic(const Command &command, std::int64_t neighbour, std::string_view key) {
    constexpr struct {
        std::string_view key;
        double ofLevel;
        double ofZeal;
    } made[] = {
        {Statistic::DaysInARow, 0.4, 0.35},  {"wins", 13, 3},
        {Statistic::BestStreak, 0.25, 0.12}, {Statistic::ClubCardsDrawn, 17, 6},
        {Statistic::ClubItems, 0.6, 0.2},    {Statistic::ClubCollections, 0.1, 0.03},
    };
    const auto part = [&](const char *column) { return command.tables.cell("neighbours", neighbour, column).number(); };
    for (const auto &[known, ofLevel, ofZeal] : made)
        if (known == key)
            return std::int64_t(ofLevel * part("level") + ofZeal * part("zeal"));
    return 0;
}

std::map<std::int64_t, std::int64_t> neighbours::scores(const Entry &entry) {
    std::map<std::int64_t, std::int64_t> scores;
    for (const Value &neighbour : inRoomOf(entry))
        if (const std::int64_t entrant = entrantOf(neighbour, entry))
            scores[entrant] += scoreOf(neighbour, entry);
    return scores;
}

std::int64_t neighbours::progress(const Entry &entry, std::int64_t neighbour) {
    return progressOf(entry.command.tables.rows("neighbours")[std::to_string(neighbour)], entry);
}

std::int64_t neighbours::total(const Entry &entry) {
    std::int64_t sum = 0;
    for (const auto [id, neighbour] : entry.command.tables.rows("neighbours"))
        sum += entrantOf(neighbour, entry) ? scoreOf(neighbour, entry) : 0;
    return sum;
}

} // namespace gameserver
