/*
 * Keeps a day-by-day account of a player and prints it, in detail each evening and as a table at
 * the end. Gains are found by difference: a booking reads the whole purse, credits what changed
 * since the last booking to the source it is given, and makes the new reading the baseline, so the
 * order of bookings decides what gets the credit. A day must be begun before games are entered,
 * and a visit before pop-ups, because these go into the last entry of a list. A new day clears the
 * visits, sources and news, while the baseline, the known places and the streaks of losses carry
 * on.
 */
#include "tools/stage/players/resident/Diary.h"

#include "contract/PowerupId.h"
#include "core/contexts/Game.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Time.h"
#include "events/schedule/EventSync.h"

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <fstream>
#include <unistd.h>
#include <utility>

using namespace engine;

namespace stage {

namespace {

// Reckons in UTC, whatever the time zone of the machine: 0 gives "Thu 01 Jan".
std::string dateOf(double utc) {
    const auto moment = std::time_t(utc);
    std::tm parts{};
    gmtime_r(&moment, &parts);
    char text[32];
    std::strftime(text, sizeof text, "%a %d %b", &parts);
    return text;
}

// The separator goes in front of the item, and not in an empty list, so callers needn't treat the
// first or last item differently.
void add(std::string &list, const std::string &item, const char *between = ", ") {
    list += (list.empty() ? "" : between) + item;
}

std::string joined(const std::vector<std::string> &items) {
    std::string list;
    for (const std::string &item : items)
        add(list, item);
    return list;
}

// "3 Gem, +40 Coin"
std::string inWords(const std::map<std::string, int> &amounts, const char *plus = "") {
    // The map yields its items in the order of their names. Amounts of zero are left out, and a
    // negative one brings its own sign: with "+" as plus, 40 Coin and -3 Gem become "+40 Coin, -3
    // Gem".
    std::string list;
    for (const auto &[item, amount] : amounts)
        if (amount != 0)
            add(list, (amount > 0 ? plus : "") + std::to_string(amount) + " " + item);
    return list;
}

// A subject without words gets no line, so a source whose gains and losses cancel out doesn't show
// up.
void print(const std::string &subject, const std::string &words) {
    if (!words.empty())
        std::printf("  %-12s %s\n", subject.c_str(), words.c_str());
}

// Of this process, in megabytes.
int residentMemory() {
    // The second number in statm is the resident set, in pages; the first is read to get past it.
    // The shift by 20 divides by 1048576, so 51200 pages of 4096 bytes make 200. If the file can't
    // be read, the result is 0.
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return int(resident * sysconf(_SC_PAGESIZE) >> 20);
}

// Counts rows, not amounts: a row with 5 in that column adds 1, as does a row with 1.
int countRows(std::string_view rowSet, std::string_view column) {
    int count = 0;
    for (const auto &row : *Game::Me()->getRowSet(rowSet))
        count += row->getInt(column) > 0;
    return count;
}

// How far the player is in what takes several days.
std::string progress() {
    std::string words;
    // Different pieces count here, not copies: a piece owned three times adds 1.
    if (const auto puzzle = EventSync::Current(EventType::Puzzle)) {
        int found = 0;
        for (const auto &piece : *Game::Me()->getRowSet("collection_pieces"))
            found += piece->getInt("collection_type") == puzzle->subType() && piece->getInt("amount") > 0;
        add(words, "puzzle " + std::to_string(puzzle->subType()) + " has " + std::to_string(found) + " pieces");
    }
    // Here the amounts are summed, so copies count. Items belong to the event by its id, while
    // pieces go by the subtype.
    if (const auto collection = EventSync::Current(EventType::PlayerCollection)) {
        int found = 0;
        for (const auto &item : *Game::Me()->getRowSet("collection_items"))
            found += item->getInt("event_id") == collection->id() ? item->getInt("amount") : 0;
        add(words, "collection " + std::to_string(collection->subType()) + " has " + std::to_string(found) + " items");
    }
    for (const auto &collection : *Game::Me()->getRowSet("collections"))
        if (const int times = collection->getInt("completions"); times > 0)
            add(words, "did " + collection->getString("name") + (times > 1 ? " x" + std::to_string(times) : ""));
    int missions = 0;
    for (const auto &mission : *Game::Me()->getRowSet("missions"))
        missions += mission->getInt("active") > 0 && mission->getInt("claimed") > 0;
    // From here on the words are added even when a number is 0, so the result isn't empty and the
    // evening has a line for it.
    add(words, std::to_string(missions) + " missions of the day");
    int clubItems = 0;
    for (const auto &item : *Game::Me()->getRowSet("club_collection_items"))
        clubItems += item->getInt("amount");
    add(words, std::to_string(clubItems) + " club items");
    add(words, std::to_string(countRows("achievements", "claimed")) + " achievements");
    add(words, std::to_string(countRows("card_backs", "owned")) + " card backs");
    return words;
}

} // namespace

// The baseline of the purse stays, so what changes overnight falls to the first booking of the new
// day. On the first day it is empty, and all that is owned by then counts as gained.
void Diary::beginDay(int day) {
    _days.emplace_back().number = day;
    _visits.clear();
    _sources.clear();
    _news.clear();
}

// The list is entered even if no pop-up follows, and the evening then shows "none" for that visit.
void Diary::beginVisit() {
    _visits.emplace_back();
}

// A win ends the streak but leaves the longest one standing: three losses, a win and a loss give a
// streak of 1 and a longest of 3. A level not met before starts at 0.
void Diary::game(int level, bool won) {
    ++_days.back().games;
    _days.back().won += won;
    int &losses = _lossesInARow[level];
    losses = won ? 0 : losses + 1;
    int &most = _mostLossesInARow[level];
    most = std::max(most, losses);
}

// An item that wasn't in the last reading counts from 0: with 100 coins booked and 140 now, the
// source gets +40. The new reading may replace the old one only after the comparison.
void Diary::book(const std::string &source) {
    Purse now = look();
    for (const auto &[item, amount] : now)
        if (const int change = amount - _booked[item]; change != 0)
            _sources[source][item] += change;
    _booked = std::move(now);
}

// What is known stays known from day to day, so a place is news on one day at most.
void Diary::discover(const std::string &place) {
    if (_known.insert(place).second)
        _news.push_back(place);
}

// Both tables end up in one map by the names of their types; a row whose type isn't found is
// passed over.
Diary::Purse Diary::look() {
    Purse purse;
    for (const std::string table : {"currencies", "power_ups"})
        for (const auto &row : *Game::Me()->getRowSet(table))
            if (const auto type = TypeSelect::Select(table, row->getInt("type")))
                purse[type->getString("name")] = row->getInt("amount");
    return purse;
}

// Streaks shorter than three are left out. One that is still going on counts too, as the longest
// is updated after each game.
std::string Diary::losses() const {
    std::string words;
    for (const auto &[level, most] : _mostLossesInARow)
        if (most >= 3)
            add(words, "level " + std::to_string(level) + " " + std::to_string(most) + " times");
    return words;
}

// A tutorial goes by its row key without the prefix, so "tutorial_club" is entered as "club". It
// is enough to do this once in the evening, because the diary drops what it knows.
void Diary::discoverTodaysNews() {
    for (const auto &tutorial : *Game::Me()->getRowSet("tutorials"))
        if (tutorial->getInt("seen") > 0 && tutorial->rowKey().starts_with("tutorial_"))
            discover(tutorial->rowKey().substr(std::strlen("tutorial_")));
    if (const auto events = Game::Context<EventSync>())
        for (const auto &event : events->events())
            if (event->running() && event->type())
                discover(event->type()->getString("name"));
}

// The booking comes first: it gives the unexplained rest a source and brings the baseline up to
// date, which is then stored as the day's purse. News must be gathered before they are joined.
void Diary::endDay() {
    book("else");
    discoverTodaysNews();
    Day &day = _days.back();
    day.purse = _booked;
    day.level = Game::Me()->level();
    day.memory = residentMemory();
    day.news = joined(_news);
    std::string popUps;
    // Commas part the pop-ups of one visit and semicolons the visits: "a, b; none" is a visit with
    // two and another without.
    for (const auto &visit : _visits) {
        add(popUps, visit.empty() ? "none" : joined(visit), "; ");
        day.mostPopUps = std::max(day.mostPopUps, int(visit.size()));
    }

    std::printf("Day %d, %s: %d games, %d won; %d wins in all, level %d\n", day.number, dateOf(Time::utc()).c_str(),
                day.games, day.won, Helpers::GamesWon(), day.level);
    print("pop-ups", popUps);
    print("new", day.news);
    for (const auto &[source, items] : _sources)
        print(source, inWords(items, "+"));
    print("owns", inWords(day.purse));
    print("has", progress());
}

// Works from what each evening has stored, so a day that was begun but not ended would show zeros
// for its level and purse.
void Diary::summarise() const {
    std::printf("day games won level  coins  gems wild undo pockets pop-ups   MB new\n");
    for (const Day &day : _days) {
        // An item that isn't in the purse counts as 0. The days are const here, so it is looked up
        // with find and not with [], which would insert it.
        const auto amount = [&](const std::string &item) {
            const auto found = day.purse.find(item);
            return found == day.purse.end() ? 0 : found->second;
        };
        // The pocket cards of all ranks share one column, while the evening's list names each
        // rank.
        int pockets = 0;
        for (int rank = PowerupId::FirstPocketCard; rank <= PowerupId::LastPocketCard; ++rank)
            pockets += amount("Pocket " + std::to_string(rank));
        std::printf("%3d %5d %3d %5d %6d %5d %4d %4d %7d %7d %4d %s\n", day.number, day.games, day.won, day.level,
                    amount("Coin"), amount("Gem"), amount("Wild Card"), amount("Undo"), pockets, day.mostPopUps,
                    day.memory, day.news.c_str());
    }
    if (const std::string lost = losses(); !lost.empty())
        std::printf("lost in a row: %s\n", lost.c_str());
}

} // namespace stage
