/*
 * Gives tests a player whose data arrives as the server sends it, as JSON instructions that pass
 * through DataInstructions::apply. The constructor declares the row sets of a user on the server's
 * and the device's side and fills the currencies table; update() then changes rows of user "5".
 * With watch() the callbacks of a row set, and of one row in it, turn into a single text, from
 * which a test reads what came and in what order.
 */
#pragma once

#include "data/rows/DataInstructions.h"
#include "data/rows/MarrowenAuthorityDevice.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "tests/support/EngineTest.h"

// Data as the game server's answers bring it.
class DataTest : public EngineTest {
protected:
    // Each row set is declared with its key columns: none for users, one for currencies, two for
    // pairs.
    DataTest() {
        apply(R"({"ins": [
            {"0": "ObjDef", "object": "user", "rowSets": {"users": [], "personal": [], "currencies": ["type"],
                "friends": ["user_id"], "messages": ["id"], "missions": ["type"], "pairs": ["first", "second"]}},
            {"0": "DeviceObjDef", "object": "user", "rowSets": {"users": [], "notes": ["type"]}},
            {"0": "TypeSet", "table": "currencies", "data": {
                "2": {"name": "coins", "start": 500, "rate": "2.5"}, "3": {"name": "experience"}}}
        ]})");
    }

    // An answer of the server.
    void apply(std::string_view answer) { DataInstructions::apply(engine::json::decode(answer).map()); }

    // A row of the player "5".
    void update(const std::string &rowSet, const std::string &key, const std::string &columns) {
        // columns is put in as it stands and has to be a JSON object. The row set and the key go
        // between quotes without escaping, so they can't contain quotes themselves.
        apply(R"({"ins": [{"0": "update", "meta": {"object": "user", "object_id": "5", "row_set": ")" + rowSet +
              R"(", "key": ")" + key + R"("}, "data": )" + columns + "}]}");
    }

    std::shared_ptr<MarrowenObject> player() { return MarrowenAuthorityServer::Singleton().get("5", "user"); }
    std::shared_ptr<MarrowenRowSet> rowSet(std::string_view name) { return player()->getRowSet(name); }

    // What a row set and its row "2" report from now on, in order.
    void watch(MarrowenRowSet &rows) {
        using Row = MarrowenRowSet::Row;
        const auto note = [this](const std::string &event) {
            // A callback without a row is marked with a minus, as in "set.update- ".
            return [this, event](const Row &row) { events += event + (row ? " " : "- "); };
        };
        rows.onBeforeUpdate.listen(engine::nobody, note("set.beforeUpdate"));
        rows.onBeforeAdd.listen(engine::nobody, [this](const auto &) { events += "set.beforeAdd "; });
        rows.onAdd.listen(engine::nobody, note("set.add"));
        rows.onUpdate.listen(engine::nobody, note("set.update"));
        rows.onBeforeDelete.listen(engine::nobody, note("set.beforeDelete"));
        rows.onDelete.listen(engine::nobody, note("set.delete"));
        rows.OnFrameAfterChange.listen(engine::nobody, [this] { events += "set.frame "; });
        // Row "2" is watched only if it exists by now; one that is added later reports through its
        // set alone.
        if (const Row row = rows.get({2})) {
            row->onBeforeUpdate.listen(engine::nobody, note("row.beforeUpdate"));
            row->onUpdate.listen(engine::nobody, note("row.update"));
            row->onBeforeDelete.listen(engine::nobody, note("row.beforeDelete"));
            row->OnFrameAfterChange.listen(engine::nobody, note("row.frame"));
        }
    }
    std::string takeEvents() { return std::exchange(events, {}); }

    std::string events;
};
