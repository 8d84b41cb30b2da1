/*
 * Narrows the player's row set by conditions and reduces the rest to one number, computed anew on
 * each call. Listening is to the whole set, so a change to a row that the conditions leave out is
 * reported as well.
 */
#include "data/markup/tokens/MarrowenMLLeafRowSet.h"

#include "data/rows/MarrowenObject.h"
#include "engine/value/Convert.h"

using namespace engine;

std::shared_ptr<MarrowenRowSet> MarrowenMLLeafRowSet::rowSet() {
    const Who object = who();
    return object ? (*object)[text("rowSet")] : nullptr;
}

double MarrowenMLLeafRowSet::progress() {
    auto rows = rowSet();
    if (!rows)
        return 0;
    // Each filter works on the result of the one before, so a row has to pass all of them.
    for (const Value &condition : data()["where"].list())
        rows = rows->where(convert::toText(condition["column"]), convert::toText(condition["operator"]),
                           condition["value"]);
    const std::string test = text("test");
    const std::string column = text("column");
    // An unknown test gives 0.
    return test == "count"      ? double(rows->count())
           : test == "sum"      ? rows->sum(column)
           : test == "max"      ? rows->max(column)
           : test == "distinct" ? rows->distinct(column)
                                : 0;
}

void MarrowenMLLeafRowSet::addEventListeners() {
    removeEventListeners();
    const auto rows = rowSet();
    if (!rows)
        return;
    const auto changed = [this](const auto &) { sendProgress(); };
    _watched.push_back(rows->onUpdate.add(this, changed));
    _watched.push_back(rows->onDelete.add(this, changed));
}
