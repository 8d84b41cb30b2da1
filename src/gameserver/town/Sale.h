#pragma once

#include "engine/value/ValueMap.h"
#include "gameserver/town/Schedule.h"

namespace gameserver {

class Command;

// One run of a row of the table "sales", for the player of a command. Each run has an id of its own, so limits begin
// anew with it; a row without "every" has one run, which never ends.
class Sale {
public:
    // Those that can be bought now by the calendar, and the next run of each row.
    static std::vector<Sale> offered(const Command &command);
    static std::optional<Sale> find(const Command &command, std::int64_t id);
    // The last run that has sold that row of "iaps".
    static std::optional<Sale> latestOf(const Command &command, std::int64_t product);

    std::int64_t id() const { return _run.id; }
    std::int64_t product() const { return _row["iap"].integer(); } // 0 when it costs the game's money
    engine::Value cost() const { return _row["cost"]; }
    engine::Value payout() const { return goods()["payout"]; }
    engine::ValueMap definition() const; // as the game reads it

    // Refuses unless this player may buy it now.
    void requireAvailable() const;
    void countPurchase() const;

private:
    Sale(const Command &command, engine::Value row, Run run) : _command(command), _row(std::move(row)), _run(run) {}

    engine::Value goods() const; // the row with payout and value
    bool isOver() const;

    const Command &_command;
    engine::Value _row;
    Run _run;
};

} // namespace gameserver
