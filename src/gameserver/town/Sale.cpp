/*
 * Works out the runs of the rows of "sales", describes them to the game, and checks and counts
 * purchases. A row with "every" gets its runs from a Schedule; any other row is itself one run,
 * under its own id. Purchases are counted by run id, and requireAvailable reads those counts, so
 * it has to come before countPurchase.
 */
#include "gameserver/town/Sale.h"

#include "engine/value/Convert.h"
#include "gameserver/commands/Command.h"
#include "gameserver/rules/Condition.h"

#include <limits>

namespace gameserver {

using engine::Value;
using engine::convert::toText;

namespace {

constexpr std::int64_t never = std::numeric_limits<std::int64_t>::max();

bool recurs(const Value &row) {
    return !toText(row["every"]).empty();
}

// Without "every" the time plays no part: start stays 0, so the one run counts as begun.
std::optional<Run> latestRun(const Value &row, std::int64_t time) {
    if (recurs(row))
        return Schedule(row.map()).latest(time);
    return Run{.id = row["id"].integer(), .theme = row["theme"].integer(), .end = never};
}

} // namespace

std::vector<Sale> Sale::offered(const Command &command) {
    std::vector<Sale> sales;
    for (const auto [id, row] : command.tables.rows("sales")) {
        if (const auto run = latestRun(row, command.now))
            if (const Sale sale(command, row, *run); !sale.isOver())
                sales.push_back(sale);
        // A recurring row can thus appear twice, with its present run and with the next, which
        // requireAvailable refuses until it starts.
        if (recurs(row))
            sales.push_back(Sale(command, row, Schedule(row.map()).next(command.now)));
    }
    return sales;
}

std::optional<Sale> Sale::find(const Command &command, std::int64_t id) {
    for (const auto [rowId, row] : command.tables.rows("sales"))
        if (const auto run = recurs(row) ? Schedule(row.map()).find(id) : latestRun(row, 0); run && run->id == id)
            return Sale(command, row, *run);
    return {};
}

std::optional<Sale> Sale::latestOf(const Command &command, std::int64_t product) {
    // The first matching row with a run that has begun decides, even if that run is over.
    for (const auto [id, row] : command.tables.rows("sales"))
        if (const auto run = row["iap"].integer() == product ? latestRun(row, command.now) : std::nullopt)
            return Sale(command, row, *run);
    return {};
}

engine::ValueMap Sale::definition() const {
    // The game gets the last second of a run, so an end of 1000 goes out as 999; -1 stands for no
    // end.
    return {{"id", id()},
            {"priority", _row["priority"].integer()},
            {"theme", _run.theme},
            {"start_time", _run.start},
            {"end_time", _run.end == never ? -1 : _run.end - 1},
            {"cooldown", _row["cooldown"].integer()},
            {"max_buys", _row["max_buys"].integer()},
            {"visible_req", toText(_row["visible_req"])},
            {"pricing", product() ? "IAP" : "MML"},
            {"cost", product() ? Value(product()) : Value(toText(cost()))},
            {"value", engine::convert::parseNumber(toText(goods()["value_usd"])).value_or(0)},
            {"payout", toText(payout())}};
}

void Sale::requireAvailable() const {
    const Row &bought = _command.row("sale_packages", std::to_string(id()));
    const std::int64_t most = _row["max_buys"].integer(), cooldown = _row["cooldown"].integer();
    Command::require(_run.start <= _command.now && !isOver() && Condition(_row["visible_req"]).isMet(_command),
                     "not on sale");
    // A negative "max_buys" sets no limit, while 0 refuses even the first purchase.
    Command::require(most < 0 || bought.number("buys") < most, "bought out");
    Command::require(cooldown <= 0 || _command.now > bought.number("buy_time") + cooldown, "too early");
}

void Sale::countPurchase() const {
    // A player has room for only so many rows.
    for (Row *bought : _command.rows.all("user", _command.player, "sale_packages"))
        if (const auto old = find(_command, bought->number("id")); old && old->id() != id() && old->isOver())
            _command.rows.remove(*bought);
    _command.row("sale_packages", std::to_string(id())).add("buys", 1).set("buy_time", _command.now);
}

Value Sale::goods() const {
    return product() ? _command.tables.rows("iaps")[std::to_string(product())] : _row;
}

bool Sale::isOver() const {
    // Leaves "sale_cooldown_time" after the end for buying: with 60 and an end of 1000, until
    // 1059. Adding the setting to the end instead could overflow for never.
    return _command.now - _command.setting("sale_cooldown_time") >= _run.end;
}

} // namespace gameserver
