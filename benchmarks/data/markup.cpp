// How fast prices are evaluated: lists of offers ask for all of theirs in every frame.
#include "benchmarks/Allocations.h"
#include "benchmarks/Figure.h"
#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "engine/value/Json.h"

namespace {

// One condition of the price as JSON. The raw string ends with the opening quote of the row key,
// so currency 2 gives "rowKey": "2".
std::string token(int currency) {
    return R"({"type": "cell", "rowSet": "currencies", "column": "amount", "operator": ">=", "target": "100", "rowKey": ")" +
           std::to_string(currency) + "\"}";
}

// All three conditions hold, with 500 against a target of 100, so no unmet one can cut an
// evaluation short.
MarrowenML::Node makePrice() {
    auto &server = MarrowenAuthorityServer::Singleton();
    server.addDef("user", engine::json::decode(R"({"users": [], "currencies": ["type"]})").map());
    const auto player = server.get("1", "user");
    for (const int currency : {1, 2, 7})
        (*player)["currencies"]->getOrCreate({currency})->set("amount", 500);
    return MarrowenML::Make("[" + token(1) + "," + token(2) + "," + token(7) + "]", 1, player);
}

// Milliseconds for 1000 evaluations of a price in three currencies.
void evaluatePrices(benchmark::State &state) {
    // Made outside the loop, so that parsing the price isn't timed.
    const auto price = makePrice();
    for (auto _ : state)
        for (int i = 0; i < 1000; ++i)
            benchmark::DoNotOptimize(price->canAfford());
}
FIGURE(evaluatePrices, 1);

void evaluatePriceAllocations(benchmark::State &state) {
    const auto price = makePrice();
    // One evaluation goes ahead of the count, so that memory taken only the first time stays out
    // of it.
    price->canAfford();
    const std::uint64_t before = allocations();
    for (auto _ : state)
        benchmark::DoNotOptimize(price->canAfford());
    // The sum isn't divided by the iterations: with a limit of 0, one allocation in the whole run
    // is already too many.
    state.counters["figure"] = double(allocations() - before);
}
FIGURE(evaluatePriceAllocations, 0);

} // namespace
