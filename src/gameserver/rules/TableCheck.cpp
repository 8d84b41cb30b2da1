/*
 * Tries out the cells of a row on the code that parses conditions, amounts and schedules, and
 * turns each std::invalid_argument into a mistake with the row's place. checkRow goes cell by cell
 * first, and only a row whose cells all passed is looked at as a whole, by rules that depend on
 * its table. Levels and the calendar have checks of their own, which need a parsed layout or two
 * tables at once.
 */
#include "gameserver/rules/TableCheck.h"

#include "engine/value/Convert.h"
#include "gameserver/people/Neighbours.h"
#include "gameserver/rules/Amount.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/rules/Layout.h"
#include "gameserver/town/Schedule.h"

#include <set>
#include <stdexcept>

namespace gameserver {

using engine::Value;
using engine::convert::toText;

namespace {

bool namesCondition(std::string_view name) {
    return name == "requires" || name == "req" || name == "ml" || name == "auto_trigger" || name == "scoring" ||
           name == "progress_ml" || name.ends_with("_req") || name.ends_with("req_ml");
}

bool namesAmounts(std::string_view name) {
    return name.ends_with("payout") || name.ends_with("cost") || name.ends_with("cost_ml") ||
           name.ends_with("_reward") || name.ends_with("_prize") || name == "mobile_install_bonus" ||
           name == "notif_incent";
}

// What is sold for real money has the id of its row in "iaps" as its "cost".
bool namesProduct(std::string_view table, std::string_view column, const engine::ValueMap &row) {
    return table == "shop_items" && column == "cost" && row["pricing"].text() == "IAP";
}

// Like all that read a cell here, throws std::invalid_argument for what the server doesn't understand.
void checkCell(std::string_view column, const Value &cell) {
    // The two costs with bounds also end in "cost", so they must be asked for before namesAmounts,
    // or their limits of 0 and 100 would never be passed on.
    if (namesCondition(column))
        Condition{cell};
    else if (column == "in_game_cost" || column == "top_up_cost") // by what was bought in the game, or is at once
        checkAmounts(cell, 0, 100);
    else if (namesAmounts(column))
        checkAmounts(cell);
}

// Or it would pay again with every renewal of its group.
void checkMission(const engine::ValueMap &row) {
    const Condition goal(row["requires"]);
    // Only a mission with a goal and without an "auto_trigger" is held to this; one with an empty
    // goal passes.
    if (Condition(row["auto_trigger"]).isEmpty() && !goal.isEmpty() && !goal.asksForMore())
        throw std::invalid_argument(
            "a mission that comes anew must ask for more, as in \"needs 3 more wins\", without a \"req\"");
}

// Or the server would write over a real player.
void checkNeighbour(const engine::ValueMap &row) {
    if (const std::int64_t id = row["id"].integer(); id < 1 || id > neighbours::highestId)
        throw std::invalid_argument("a neighbour needs an id from 1 to " + std::to_string(neighbours::highestId));
}

// The parsed results are dropped, as only the exception matters. An empty "every" or "until" is
// allowed and isn't parsed.
void checkWhole(std::string_view table, const engine::ValueMap &row) {
    if (table == "missions")
        checkMission(row);
    else if (table == "neighbours")
        checkNeighbour(row);
    else if (table == "calendar" || (table == "sales" && !toText(row["every"]).empty()))
        Schedule{row};
    else if (table == "bonus_codes" && !toText(row["until"]).empty())
        readMoment(toText(row["until"]));
}

} // namespace

void checkRow(std::string_view table, const TableFile::Line &line, Mistakes &mistakes) {
    const engine::ValueMap &row = line.row;
    // checkWhole parses some of the same cells again, such as a mission's "requires", so without
    // this flag one bad cell would be reported twice.
    bool isUnderstood = true;
    const auto check = [&](std::string_view column, const Value &cell) {
        try {
            checkCell(column, cell);
        } catch (const std::invalid_argument &mistake) {
            mistakes.add(line.place, std::string(column) + ": " + mistake.what());
            isUnderstood = false;
        }
    };
    for (const auto [column, cell] : row)
        if (!namesProduct(table, column, row))
            check(column, cell);
    // In "settings" the name of the row plays the part of the column: a text value in the row
    // "daily_reward" is checked as amounts, and reported under that name.
    if (table == "settings" && !row["value"].isNumber())
        check(row["name"].text(), row["value"]);
    // "active" holds a condition here, which namesCondition doesn't know by that name.
    if (table == "appointments")
        check("requires", row["active"]);
    try {
        if (isUnderstood)
            checkWhole(table, row);
    } catch (const std::invalid_argument &mistake) {
        mistakes.add(line.place, mistake.what());
    }
}

// An unreadable layout is reported whatever the status of the level, while a readable one that
// can't be won matters only once it is "Approved".
void checkLevel(const TableFile::Line &line, Mistakes &mistakes) {
    const Layout layout(line.row["layout"].text());
    if (!layout.mistake().empty())
        mistakes.add(line.place, layout.mistake());
    else if (line.row["status"].text() != "Approved")
        return;
    else if (const std::string obstacle = obstacleToApproval(line.row); !obstacle.empty())
        mistakes.add(line.place, obstacle);
}

void checkCalendar(const std::map<std::string, std::vector<TableFile::Line>> &tables, Mistakes &mistakes) {
    const auto calendar = tables.find("calendar"), events = tables.find("events");
    if (calendar == tables.end())
        return;
    // Without a table "events" this stays empty, so each row of the calendar is reported.
    std::set<std::string> types;
    if (events != tables.end())
        for (const TableFile::Line &line : events->second)
            types.insert(line.id());
    for (const TableFile::Line &line : calendar->second)
        if (const std::string type = toText(line.row["type"]); !types.contains(type))
            mistakes.add(line.place, "type: \"events\" has no row " + type);
}

} // namespace gameserver
