#include "gameserver/people/SmallTalk.h"

#include "engine/device/Device.h"
#include "engine/value/Convert.h"
#include "engine/value/Random.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Rows.h"

#include <algorithm>
#include <limits>

namespace gameserver {

using engine::Value;

namespace {

constexpr std::int64_t hour = 60 * 60, day = 24 * hour;
constexpr std::int64_t townTurn = 10 * 60, clubTurn = 20 * 60; // seconds, in each of which one of them may speak
constexpr std::int64_t untilAnswer = 50;
constexpr std::int64_t rememberedTurns = 12;
constexpr std::ptrdiff_t rememberedLines = 5;

// --- The clock. It is the town's own, so that nobody says good night at noon ---

std::int64_t aheadOfUtc() {
    return std::int64_t(engine::Device::hoursAheadOfUtc() * hour);
}

std::int64_t turnLength(std::int64_t club) {
    return club ? clubTurn : townTurn;
}

std::int64_t turnAt(std::int64_t moment, std::int64_t club) {
    return (moment + aheadOfUtc()) / turnLength(club);
}

// Somewhere in the turn, with time for an answer.
std::int64_t timeOf(std::int64_t turn, std::int64_t club) {
    const std::int64_t length = turnLength(club);
    return turn * length - aheadOfUtc() + (turn % length) * (turn % length + club) * 37 % (length - 2 * untilAnswer);
}

struct Hours {
    std::int64_t first = 5;
    std::int64_t end = 24;

    explicit Hours(std::string_view text) { // such as "17-21"
        if (const std::size_t dash = text.find('-'); dash != text.npos) {
            first = engine::convert::parseInteger(text.substr(0, dash)).value_or(first);
            end = engine::convert::parseInteger(text.substr(dash + 1)).value_or(end);
        }
    }
    bool contain(std::int64_t now) const { return first < end ? now >= first && now < end : now >= first || now < end; }
};

bool isOn(std::string_view weekday, std::int64_t date) {
    constexpr std::string_view weekdays[] = {"Thu", "Fri", "Sat", "Sun", "Mon", "Tue", "Wed"}; // from 1970 on
    return weekday.empty() || weekday == weekdays[std::size_t(date % 7)];
}

// --- Who says what ---

std::vector<Value> where(const engine::ValueMap &rows, const auto &fits) {
    std::vector<Value> found;
    for (const auto [id, row] : rows)
        if (fits(row))
            found.push_back(row);
    return found;
}

// Those who speak in a room. Whose turn it is follows from the clock alone, whatever they have to say.
struct Folk {
    std::vector<Value> all;

    const Value &speaker(std::int64_t turn) const { return all[std::size_t(turn) * 101 % all.size()]; }
    // The one who is named, or somebody who speaks at quite other times.
    const Value &answering(const Value &answer, std::int64_t turn) const {
        const auto named = std::ranges::find(all, answer["who"].integer(), &Folk::idOf);
        return named == all.end() ? speaker(turn + std::ssize(all) / 2) : *named;
    }
    static std::int64_t idOf(const Value &one) { return one["id"].integer(); }
};

// A day's lines by its turns; where there is none, nobody has anything to say.
std::vector<Value> linesOf(std::int64_t date, std::int64_t club, const Folk &folk, std::vector<Value> lines) {
    engine::Random luck(std::uint64_t(date * 1009 + club));
    luck.shuffle(lines);
    // The others fit in anywhere.
    std::ranges::stable_partition(
        lines, [](const Value &line) { return !line["hours"].text().empty() || !line["day"].text().empty(); });
    const std::int64_t length = turnLength(club), turns = day / length;
    std::vector<std::int64_t> speakers;
    for (std::int64_t turn = 0; turn < turns; ++turn)
        speakers.push_back(Folk::idOf(folk.speaker(date * turns + turn)));
    std::vector<Value> said(speakers.size());
    std::vector<std::size_t> fitting;
    for (const Value &line : lines) {
        if (!isOn(line["day"].text(), date))
            continue;
        const std::int64_t who = line["who"].integer();
        const Hours hours(line["hours"].text());
        fitting.clear();
        for (std::size_t turn = 0; turn < said.size(); ++turn)
            if ((!who || who == speakers[turn]) && said[turn].isNone() &&
                hours.contain(std::int64_t(turn) * length / hour))
                fitting.push_back(turn);
        if (!fitting.empty())
            said[luck.pick(fitting)] = line;
    }
    return said;
}

} // namespace

std::int64_t SmallTalk::nextAfter(std::int64_t club, std::int64_t moment) {
    std::int64_t next = std::numeric_limits<std::int64_t>::max();
    for (std::int64_t turn = turnAt(moment, club); turn <= turnAt(moment, club) + 1; ++turn)
        for (const std::int64_t time : {timeOf(turn, club), timeOf(turn, club) + untilAnswer})
            if (time > moment)
                next = std::min(next, time);
    return next;
}

std::vector<SmallTalk> SmallTalk::between(const Tables &tables, Rows &rows, std::int64_t club,
                                          const std::string &language, std::int64_t after, std::int64_t until) {
    const std::int64_t last = turnAt(until, club), turnsOfDay = day / turnLength(club);
    std::vector<SmallTalk> said;
    std::vector<std::ptrdiff_t> openings; // the places of those lines that answer no other
    const auto say = [&](std::int64_t time, const Value &speaker, const Value &line) {
        const std::int64_t id = Folk::idOf(speaker);
        if (time <= after || time > until || (club && rows.at({"user", id, "users", ""}).number("alliance") != club))
            return; // at another time, or by somebody who was sent away
        const std::string text = line[language].text();
        said.push_back({time, id, speaker["name"].text(), text.empty() ? line["en"].text() : text});
    };

    const engine::ValueMap &table = tables.privateRows("small_talk");
    Folk folk;
    std::vector<Value> lines;
    std::int64_t dateOfLines = -1;
    for (std::int64_t turn = std::max(turnAt(after, club), last - rememberedTurns); turn <= last; ++turn) {
        const std::int64_t time = timeOf(turn, club), date = turn / turnsOfDay;
        if (time + untilAnswer <= after || time > until)
            continue;
        if (std::exchange(dateOfLines, date) != date) {
            folk.all = where(tables.rows("neighbours"),
                             [&](const Value &one) { return !club || one["alliance"].integer() == club; });
            if (folk.all.empty())
                break;
            lines = linesOf(date, club, folk, where(table, [&](const Value &line) {
                                return line["room"].text() == (club ? "club" : "town") && !line["answers"].integer();
                            }));
        }
        const Value &line = lines[std::size_t(turn % turnsOfDay)];
        if (line.isNone())
            continue;
        openings.push_back(std::ssize(said));
        say(time, folk.speaker(turn), line);
        for (const Value &answer :
             where(table, [&](const Value &one) { return one["answers"].integer() == line["id"].integer(); }))
            say(time + untilAnswer, folk.answering(answer, turn), answer);
    }
    if (const std::ptrdiff_t older = std::ssize(said) - rememberedLines; older > 0) {
        const auto first = std::ranges::lower_bound(openings, older);
        said.erase(said.begin(), said.begin() + (first == openings.end() ? older : *first));
    }
    return said;
}

} // namespace gameserver
