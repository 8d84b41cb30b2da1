/*
 * Checks the game's tables for headings that no code reads, cells of the wrong form, references
 * that lead nowhere and rows that clash. checkGameTables() loads them through the server's own
 * TableSources, logs the mistakes found there, and then runs the other checks over a
 * CheckedTables, which joins those rows with the names from the code. A problem is logged and the
 * checks go on, so one run can show many. Some checks first look through the server's mistakes, so
 * as not to name the same cell twice.
 */
#include "contract/SeasonStages.h"
#include "engine/base/Log.h"
#include "engine/device/Folder.h"
#include "engine/device/MappedFile.h"
#include "engine/object/Resources.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/Pattern.h"
#include "engine/value/TabSeparated.h"
#include "engine/value/Unicode.h"
#include "gameserver/rules/Amount.h"
#include "gameserver/rules/TableCheck.h"
#include "gameserver/town/Schedule.h"
#include "tools/checker/Checks.h"
#include "tools/checker/SourceFile.h"
#include "tools/checker/TableIds.h"
#include "tools/checker/TableMarkup.h"
#include "tools/checker/TableReferences.h"

#include <algorithm>
#include <filesystem>

using namespace engine;
using convert::toText;
using gameserver::TableFile;

namespace {

// An empty problem means that there is none, so callers can pass on the result of a check without
// looking at it.
void complain(const std::string &place, const std::string &column, const std::string &problem) {
    if (!problem.empty())
        log::error(place + ": " + column + ": " + problem);
}

// --- Tables and their headings ---

struct Headings {
    std::string table;
    std::string place;
    std::vector<std::string> names;
};

// A table is a file, or a folder with several.
std::string tableOf(const std::string &path) {
    // The name ends at the first dot or slash, so "gameserver/tables/prices.tsv" and
    // "gameserver/tables/prices/winter.tsv" both belong to "prices".
    static const Pattern name("^gameserver/((tables|private)/)?([^./]+)");
    return std::string(name.find(path)->groups[2]);
}

// Spreadsheets may save a table as they do on old computers.
void checkEncoding(const std::string &file, std::string_view content) {
    const std::string clean = unicode::clean(content);
    // Only the first byte that cleaning changes is reported, once for the file; its line is one
    // more than the line breaks before it.
    if (const auto odd = std::ranges::mismatch(content, clean).in1; odd != content.end())
        log::error(file + ":" + std::to_string(1 + std::count(content.begin(), odd, '\n')) +
                   ": not UTF-8; save the table in that encoding");
}

std::vector<Headings> readHeadings() {
    std::vector<Headings> all;
    for (const std::string &path : Resources::filesBelow("gameserver")) {
        const std::string file = Resources::file(path);
        if (path.ends_with(".csv") || path.ends_with(".txt"))
            log::error(file + ": a game table needs tabs between its cells, and a name that ends in .tsv");
        if (!path.ends_with(".tsv"))
            continue;
        // This mapping ends with each round, so the headings keep strings of their own.
        const MappedFile content(file);
        checkEncoding(file, content.content());
        const std::vector<tsv::Line> lines = tsv::read(content.content());
        if (!lines.empty())
            all.push_back({tableOf(path), file + ":" + std::to_string(lines[0].number), lines[0].cells});
    }
    return all;
}

// For "title.de" the name is "title", and "de" must be a language's code. The language is judged
// first, so a wrong one is reported even if the column is read.
std::string problemOf(const std::string &heading, const std::set<std::string> &read, const CheckedTables &tables) {
    const std::string name = heading.substr(0, heading.find('.'));
    const std::set<std::string> &languages = tables.valuesOf("languages", "code");
    if (name.size() < heading.size() && !languages.contains(heading.substr(name.size() + 1)))
        return "what stands behind the dot is no code of \"languages\"" +
               probably(heading.substr(name.size() + 1), languages);
    if (name.empty() || name == "remark" || read.contains(name) || languages.contains(name))
        return "";
    // Suggests a similar name from the headings that are read, and falls back on the hint about
    // "remark" when there is none.
    const std::string meant = probably(name, read);
    return "nothing reads this column" + (meant.empty() ? "; one for people is called \"remark\"" : meant);
}

void checkHeadings(const CheckedTables &tables) {
    const std::vector<Headings> files = readHeadings();
    // Gathered from all files before any is judged, so that a column can be compared with those of
    // tables that come later. It also means that a name read for one table passes in every other.
    std::set<std::string> read;
    for (const Headings &headings : files)
        std::ranges::copy_if(headings.names, std::inserter(read, read.end()),
                             [&](const std::string &name) { return tables.code().has(name); });
    for (const Headings &headings : files) {
        if (!tables.code().has(headings.table))
            log::error(headings.place + ": nothing reads a table called " + headings.table);
        for (const std::string &name : headings.names)
            complain(headings.place, name, problemOf(name, read, tables));
    }
}

// --- Rows ---

// Prose may begin with a bracket too, as in "[1] See the rules".
bool isMeantAsJson(std::string_view text) {
    constexpr std::string_view numbers = "0123456789.,-+[] ";
    return text.starts_with("{\"") || text.starts_with("[\"") || text.starts_with("[{") || text.starts_with("[[") ||
           (text.starts_with('[') && text.find_first_not_of(numbers) == text.npos);
}

// Whether the server has complained of that cell.
bool isRefused(const std::string &column, const TableFile::Line &line, const CheckedTables &tables) {
    return std::ranges::any_of(tables.sources().mistakes.all(), [&](const std::string &mistake) {
        return mistake.starts_with(line.place + ": " + column + ": ");
    });
}

void checkCell(const std::string &column, const Value &cell, const TableFile::Line &line, const CheckedTables &tables) {
    const std::string_view text = cell.text();
    if (text.starts_with(R"({"en":)")) { // the cells of all languages; see TableFile
        // The decoded value is named in the loop's head because it must live as long as the loop
        // over its map. Each translation is then checked as a cell of its own.
        for (const Value translations = json::decode(text); const auto [language, each] : translations.map())
            checkCell(column, each, line, tables);
        return;
    }
    // Such cells are not held to be numbers, even in a column that the code reads as one. Of the
    // rest, "12x" is reported there, unless the server has already refused it.
    const bool isMarkup = text.starts_with('[') || text.starts_with("needs ") || text.starts_with("gives ");
    std::string error;
    if (isMeantAsJson(text))
        json::decode(text, &error);
    else if (!text.empty() && !isMarkup && !convert::parseNumber(text) && tables.code().isNumber(column) &&
             !isRefused(column, line, tables))
        error = "\"" + std::string(text) + "\" is no number";
    complain(line.place, column, error);
}

// A condition reads "column=value", as in "type=3", and is compared as text. An empty one fits
// every row, and only the first "=" divides it.
bool fits(const TableFile::Line &line, const std::string &condition) {
    const std::size_t equals = condition.find('=');
    return condition.empty() || toText(line.row[condition.substr(0, equals)]) == condition.substr(equals + 1);
}

// Empty cells are passed over here; whether a cell may be empty is for checkNeeded() to say. The
// target gives back the problem, or an empty text if there is none.
void checkReference(const TableReference &reference, const CheckedTables &tables) {
    for (const TableFile::Line &line : tables.rows(reference.table))
        if (const std::string text = toText(line.row[reference.column]); !text.empty() && fits(line, reference.when))
            complain(line.place, reference.column, reference.target({text, line, tables}));
}

// A file that lacks the column is named once.
void checkNeeded(const TableColumn &needed, const CheckedTables &tables) {
    const std::string &column = needed.column;
    std::map<std::string, std::vector<const TableFile::Line *>> files;
    // Only rows that fit the condition are gathered. Cutting at the last colon takes the line
    // number off the place and leaves the file, even if its path has a colon too.
    for (const TableFile::Line &line : tables.rows(needed.table))
        if (fits(line, needed.when))
            files[line.place.substr(0, line.place.rfind(':'))].push_back(&line);
    for (const auto &[file, lines] : files) {
        const auto isEmpty = [&](const TableFile::Line *line) { return toText(line->row[column]).empty(); };
        // A lone row is reported with its own line, since one empty cell does not show that the
        // whole column is missing.
        if (lines.size() > 1 && std::ranges::all_of(lines, isEmpty))
            complain(file, column, "the rows need this column");
        else
            for (const TableFile::Line *line : lines)
                complain(line->place, column, isEmpty(line) ? "must not be empty" : "");
    }
}

void checkUnique(const TableColumn &unique, const CheckedTables &tables) {
    // Keeps the first place of each text, as emplace() does not overwrite; a third row with the
    // same text is also told of the first. Empty cells and "0" may recur.
    std::map<std::string, std::string> places; // by text
    for (const TableFile::Line &line : tables.rows(unique.table))
        if (const std::string text = toText(line.row[unique.column]); !text.empty() && text != "0")
            if (const auto [first, isNew] = places.emplace(text, line.place); !isNew)
                complain(line.place, unique.column, text + " is taken by " + first->second);
}

// --- Rows that must go together ---

// The game and its server know one run of a kind. The seasonal events are one: they count in the same currency.
gameserver::EventType kindOf(const gameserver::Schedule &schedule) {
    const gameserver::EventType type = schedule.type();
    return type == gameserver::EventType::Rescue ? gameserver::EventType::SeasonalCalendar : type;
}

// Looks only at the starts of `one`. When two runs overlap, the later one starts within the other,
// so callers must ask both ways round to find every overlap.
bool startsDuring(const gameserver::Schedule &one, const gameserver::Schedule &other) {
    // Dates fall on the same weekdays again after 28 years, as long as no leap year is left out.
    // Counting 366 days for each makes the span slightly longer than that.
    constexpr std::int64_t untilWeekdaysRepeat = 28 * 366 * 24 * 60 * 60LL;
    gameserver::Run run = one.next(0);
    for (const std::int64_t end = run.start + untilWeekdaysRepeat; run.start < end; run = one.next(run.start))
        if (const auto there = other.latest(run.start); there && there->isOn(run.start))
            return true;
    return false;
}

void checkRuns(const CheckedTables &tables) {
    std::vector<std::pair<gameserver::Schedule, std::string>> known; // with their places
    for (const TableFile::Line &line : tables.rows("calendar"))
        try {
            const gameserver::Schedule schedule(line.row);
            // Compares with earlier rows only, so each pair is looked at once and the later row
            // gets the complaint.
            for (const auto &[other, place] : known)
                if (kindOf(schedule) == kindOf(other) &&
                    (startsDuring(schedule, other) || startsDuring(other, schedule)))
                    complain(line.place, "from", "its runs meet those of " + place + ", and only one can be on");
            known.emplace_back(schedule, line.place);
        } catch (const std::invalid_argument &) { // the server has complained of that row
        }
}

// Of two steps that count the same, the later one asks for more.
bool areInOrder(const ValueMap &one, const ValueMap &other) {
    const auto goal = gameserver::readAmounts(one["requires"]), otherGoal = gameserver::readAmounts(other["requires"]);
    // Steps that cannot be compared count as in order: those of other groups, without a goal, or
    // whose first goals are of different kinds.
    if (one["group"] != other["group"] || goal.empty() || otherGoal.empty() || !goal[0].isOfSameKind(otherGoal[0]))
        return true;
    // Both differences must have the same sign. From step 1 with 10 to step 2 with 25 it is 1 *
    // 15, which passes; with 5 instead of 25 it is 1 * -5. An equal place or an equal goal gives 0
    // and is refused too.
    const std::int64_t steps = other["group_sequence"].integer() - one["group_sequence"].integer();
    return steps * (otherGoal[0].count - goal[0].count) > 0;
}

void checkSteps(const CheckedTables &tables) {
    const CheckedTables::Lines &lines = tables.rows("achievements");
    for (auto step = lines.begin(); step != lines.end(); ++step) {
        // Group 0 means that the achievement belongs to no series, so neither its order nor its
        // payout is checked here.
        if (step->row["group"].integer() == 0)
            continue;
        // Stops before the step itself, so each pair is compared once and the rows may stand in
        // any order.
        for (auto other = lines.begin(); other != step; ++other)
            if (!areInOrder(other->row, step->row))
                complain(step->place, "group_sequence",
                         "of this step and that of " + other->place + ", the later one must ask for more");
        // A payout that is empty or has only counts of zero or less fails. If the server has
        // refused the cell, its own complaint is enough.
        const auto pays = [](const gameserver::Amount &amount) { return amount.count > 0; };
        if (std::ranges::none_of(gameserver::readAmounts(step->row["payout"]), pays) &&
            !isRefused("payout", *step, tables))
            complain(step->place, "payout", "a step must pay something");
    }
}

// The game and its server count on from the first mission of a rescue, and from its group.
void checkRescue(const TableFile::Line &event, const CheckedTables &tables) {
    constexpr std::int64_t count = SeasonStages::count * SeasonStages::missions;
    const std::int64_t firstGroup = event.row["subtype"].integer();
    std::int64_t found = 0;
    for (const TableFile::Line &mission : tables.rows("missions")) {
        const std::int64_t place = mission.row["id"].integer() - SeasonStages::firstMission;
        const std::int64_t stage = mission.row["group"].integer() - firstGroup;
        const bool isOfRescue = place >= 0 && place < count;
        found += isOfRescue;
        // If the first mission is in another group, `firstGroup` itself is wrong and would put the
        // blame on the missions, so the event is named and the check ends.
        if (place == 0 && stage != 0)
            return complain(event.place, "subtype",
                            "must be " + toText(mission.row["group"]) + ", the group of the rescue's first mission");
        if (isOfRescue && stage != place / SeasonStages::missions)
            complain(mission.place, "group",
                     "the rescue has this mission in the group " +
                         std::to_string(firstGroup + place / SeasonStages::missions));
        else if (!isOfRescue && stage >= 0 && stage < SeasonStages::count)
            complain(mission.place, "group", "this group belongs to the rescue of " + event.place);
    }
    // Counts the rows whose ids lie in the rescue's span; too few mean that some of its missions
    // are not in the table.
    if (found < count)
        complain(event.place, "type",
                 "a rescue needs the missions " + std::to_string(SeasonStages::firstMission) + " to " +
                     std::to_string(SeasonStages::firstMission + count - 1));
}

} // namespace

void checkGameTables(const std::vector<SourceFile> &code) {
    // The folder of the tables is found through this file, so without it nothing can be checked.
    const std::string newPlayer = Resources::file("gameserver/newPlayer.json");
    if (newPlayer.empty())
        return log::error("gameserver/newPlayer.json is missing");
    const Folder folder(std::filesystem::path(newPlayer).parent_path());
    gameserver::TableSources sources(folder, "");
    // Adds to the same list of mistakes, so it has to run before that list is logged.
    for (const TableFile::Line &line : sources.tables["levels"])
        gameserver::checkLevel(line, sources.mistakes);
    for (const std::string &mistake : sources.mistakes.all())
        log::error(mistake);
    // The checks below are left out when the objects or the new player could not be had; the
    // mistakes logged above remain.
    if (sources.objects.empty() || sources.newPlayer.empty())
        return;

    const CheckedTables tables(sources, code);
    checkHeadings(tables);
    checkObjects(folder, tables);
    checkNewPlayer(folder, tables);
    checkMarkup(folder, tables);
    checkIds(code, tables);
    checkRuns(tables);
    checkSteps(tables);
    for (const TableFile::Line &event : tables.rows("calendar"))
        if (event.row["type"].integer() == gameserver::EventType::Rescue)
            checkRescue(event, tables);
    // Cells of private tables are checked too, while a reference for "*" below goes only through
    // `sources.tables`.
    for (const auto *all : {&sources.tables, &sources.privateTables})
        for (const auto &[name, lines] : *all)
            for (const TableFile::Line &line : lines)
                for (const auto [column, cell] : line.row)
                    checkCell(std::string(column), cell, line, tables);
    // A "*" stands for every table in turn. Tables without the column should drop out in
    // checkReference(), where an empty text is passed over.
    for (const TableReference &reference : tableReferences)
        if (reference.table != "*")
            checkReference(reference, tables);
        else
            for (const auto &[name, lines] : sources.tables)
                checkReference({name, reference.column, reference.target}, tables);
    for (const TableColumn &needed : neededCells)
        checkNeeded(needed, tables);
    for (const TableColumn &unique : uniqueCells)
        checkUnique(unique, tables);
}
