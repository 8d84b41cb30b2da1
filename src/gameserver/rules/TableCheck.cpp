#include "gameserver/rules/TableCheck.h"

#include "gameserver/people/Neighbours.h"
#include "gameserver/rules/Amount.h"
#include "gameserver/rules/Condition.h"
#include "gameserver/town/Schedule.h"

#include <stdexcept>

namespace gameserver {

using engine::Value;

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

void checkCell(std::string_view name, const Value &cell, const TableFile::Line &line) {
    try {
        if (namesCondition(name))
            Condition{cell};
        else if (namesAmounts(name))
            checkAmounts(cell);
    } catch (const std::invalid_argument &mistake) {
        line.fail(std::string(name) + ": " + mistake.what());
    }
}

// Or it would pay again with every renewal of its group.
void checkMission(const TableFile::Line &line) {
    const Condition goal(line.row["requires"]);
    if (Condition(line.row["auto_trigger"]).isEmpty() && !goal.isEmpty() && !goal.asksForMore())
        line.fail("a mission that comes anew must ask for more, as in \"needs 3 more wins\", without a \"req\"");
}

void checkSchedule(const TableFile::Line &line) {
    try {
        Schedule{line.row};
    } catch (const std::invalid_argument &mistake) {
        line.fail(mistake.what());
    }
}

void checkBonusCode(const TableFile::Line &line) {
    try {
        if (const Value until = line.row["until"]; !until.isNone() && until != Value(""))
            readMoment(std::string(until.text()));
    } catch (const std::invalid_argument &mistake) {
        line.fail(mistake.what());
    }
}

// Or the server would write over a real player.
void checkNeighbour(const TableFile::Line &line) {
    if (const std::int64_t id = line.row["id"].integer(); id < 1 || id > neighbours::highestId)
        line.fail("a neighbour needs an id from 1 to " + std::to_string(neighbours::highestId));
}

} // namespace

void checkRow(std::string_view table, const TableFile::Line &line) {
    for (const auto [column, cell] : line.row)
        checkCell(column, cell, line);
    if (table == "settings")
        checkCell(line.row["name"].text(), line.row["value"], line);
    if (table == "missions")
        checkMission(line);
    if (table == "calendar" || (table == "sales" && !line.row["every"].text().empty()))
        checkSchedule(line);
    if (table == "appointments")
        checkCell("requires", line.row["active"], line);
    if (table == "bonus_codes")
        checkBonusCode(line);
    if (table == "neighbours")
        checkNeighbour(line);
}

} // namespace gameserver
