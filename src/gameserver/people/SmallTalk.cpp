#include "gameserver/people/SmallTalk.h"

#include "gameserver/rules/Tables.h"
#include "gameserver/store/Rows.h"

#include <algorithm>

namespace gameserver {

using engine::Value;

namespace {

constexpr std::int64_t townTurn = 6 * 60, clubTurn = 15 * 60; // seconds, in each of which one line is said
constexpr std::int64_t rememberedTurns = 5;

std::vector<Value> where(const engine::ValueMap &rows, const auto &fits) {
    std::vector<Value> found;
    for (const auto [id, row] : rows)
        if (fits(row))
            found.push_back(row);
    return found;
}

std::int64_t turnLength(std::int64_t club) {
    return club ? clubTurn : townTurn;
}

std::int64_t timeOf(std::int64_t turn, std::int64_t club) {
    const std::int64_t length = turnLength(club);
    return turn * length + (turn % length) * (turn % length + club) * 37 % length;
}

} // namespace

std::int64_t SmallTalk::nextAfter(std::int64_t club, std::int64_t moment) {
    const std::int64_t turn = moment / turnLength(club);
    return timeOf(timeOf(turn, club) > moment ? turn : turn + 1, club);
}

std::vector<SmallTalk> SmallTalk::between(const Tables &tables, Rows &rows, std::int64_t club,
                                          const std::string &language, std::int64_t after, std::int64_t until) {
    const std::int64_t length = turnLength(club);
    std::vector<SmallTalk> said;
    for (std::int64_t turn = std::max(after / length, until / length - rememberedTurns); turn <= until / length;
         ++turn) {
        const std::int64_t time = timeOf(turn, club);
        if (time <= after || time > until)
            continue;
        const auto lines = where(tables.privateRows("small_talk"),
                                 [&](const Value &line) { return line["room"].text() == (club ? "club" : "town"); });
        const auto folk = where(tables.rows("neighbours"),
                                [&](const Value &one) { return !club || one["alliance"].integer() == club; });
        if (lines.empty() || folk.empty())
            break;
        const Value &line = lines[std::size_t(turn + club) % lines.size()];
        const Value &speaker = folk[std::size_t(turn) * 101 % folk.size()];
        const std::int64_t id = speaker["id"].integer();
        if (club && rows.at({"user", id, "users", ""}).number("alliance") != club)
            continue; // was sent away
        const std::string text = line[language].text();
        said.push_back({time, id, speaker["name"].text(), text.empty() ? line["en"].text() : text});
    }
    return said;
}

} // namespace gameserver
