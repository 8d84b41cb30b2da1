// How fast the player's rows are read: screens, prices and conditions do little else.
#include "benchmarks/Allocations.h"
#include "benchmarks/Figure.h"
#include "data/rows/DataInstructions.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/value/Json.h"

namespace {

constexpr int reads = 2'000'000;

std::shared_ptr<MarrowenRow> coins() {
    DataInstructions::apply(engine::json::decode(R"({"ins": [
        {"0": "ObjDef", "object": "user", "rowSets": {"users": [], "currencies": ["type"]}},
        {"0": "TypeSet", "table": "currencies", "data": {
            "1": {"name": "gems", "start": 5}, "2": {"name": "coins", "sprite": "ui/coin", "start": 500}}},
        {"0": "update", "meta": {"object": "user", "object_id": "5", "row_set": "currencies", "key": "2"},
         "data": {"type": 2, "amount": 1250}}
    ]})")
                                .map());
    return MarrowenAuthorityServer::Singleton().get("5", "user")->getRowSet("currencies")->get({2});
}

// Two million typed reads, half of them from the type row, in a second at most.
void typedRowReads(benchmark::State &state) {
    const auto row = coins();
    row->getInt("start"); // the table makes its rows when somebody first asks
    const std::uint64_t before = allocations();
    for (auto _ : state)
        for (int i = 0; i < reads / 2; ++i) {
            benchmark::DoNotOptimize(row->getInt("amount"));
            benchmark::DoNotOptimize(row->getInt("start"));
        }
    if (allocations() != before)
        state.SkipWithError("numbers need no memory");
}
FIGURE(typedRowReads, 1000);

// The same for writes that nobody listens to.
void unheardRowWrites(benchmark::State &state) {
    const auto row = coins();
    const std::uint64_t before = allocations();
    for (auto _ : state)
        for (int i = 0; i < reads; ++i)
            row->set("amount", i);
    if (allocations() != before)
        state.SkipWithError("numbers need no memory");
}
FIGURE(unheardRowWrites, 1000);

} // namespace
