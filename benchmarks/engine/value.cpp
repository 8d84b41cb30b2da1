// How fast and how small game tables are as values, against what the JSON library alone needs for the same text.
#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "engine/value/Json.h"
#include "engine/value/ValueMap.h"

#include <random>
#include <simdjson.h>
#include <string>

namespace {

using engine::Value;

std::string cell(std::mt19937 &random) {
    static const char *words[] = {"gold",   "Lucky Horseshoe",     "x2",     "",
                                  "saloon", "Source.REWARD_TITLE", "bandit", "ui/icon"};
    const auto below = [&](unsigned count) { return random() % count; };
    switch (below(20)) {
    case 0:
        return "null";
    case 1:
        return std::to_string(below(1000)) + "." + std::to_string(below(99) + 1);
    case 2:
        return "\"The quick coyote jumps over the lazy sheriff, " + std::to_string(below(1000)) + " times.\"";
    case 3:
    case 4:
    case 5:
    case 6:
    case 7:
    case 8:
    case 9:
        return std::to_string(below(100'000));
    default:
        return std::string("\"") + words[below(8)] + "\"";
    }
}

// Tables of 2000 rows by id, with 10 to 30 columns each.
std::string makeTables() {
    std::mt19937 random(7);
    std::string text = "{";
    for (int table = 0; text.size() < 20'000'000; ++table) {
        text += (table ? ",\"table" : "\"table") + std::to_string(table) + "\":{";
        const unsigned columns = 10 + random() % 21;
        for (int row = 1; row <= 2000; ++row) {
            text += (row > 1 ? ",\"" : "\"") + std::to_string(row) + "\":{\"id\":" + std::to_string(row);
            for (unsigned column = 1; column < columns; ++column)
                text += ",\"column" + std::to_string(column) + "\":" + cell(random);
            text += "}";
        }
        text += "}";
    }
    return text + "}";
}

const std::string &tables() {
    static const std::string text = makeTables();
    return text;
}

// How many times as long as the library alone it takes to read the tables.
void readTables(benchmark::State &state) {
    simdjson::dom::parser parser;
    benchmark::DoNotOptimize(parser.parse(tables()).error()); // its memory is made once
    double alone = 1;
    double whole = 1;
    for (auto _ : state) {
        Value value;
        alone = std::min(alone, secondsOf([&] { benchmark::DoNotOptimize(parser.parse(tables()).error()); }));
        whole = std::min(whole, secondsOf([&] { value = engine::json::decode(tables()); }));
    }
    state.counters["figure"] = whole / alone;
}
FIGURE(readTables, 5);

// Bytes of memory for each byte of text.
void holdTables(benchmark::State &state) {
    double used = 0;
    for (auto _ : state) {
        const double before = memoryInUse();
        const Value value = engine::json::decode(tables());
        used = memoryInUse() - before;
    }
    state.counters["figure"] = used / double(tables().size());
}
FIGURE(holdTables, 4);

// A map of different keys, of which the standard library's hash puts each into the same of 8192 slots when `chosen`.
std::string mapOfKeys(bool chosen) {
    std::string text = "{";
    for (std::uint64_t number = 0, keys = 0; keys < 5000; ++number) {
        const std::string key = std::to_string(number);
        if (!chosen || std::hash<std::string_view>()(key) % 8192 == 0)
            text += (keys++ ? ",\"" : "\"") + key + "\":1";
    }
    return text + "}";
}

// How many times as long it takes to read a map whose keys a stranger has chosen to keep everybody waiting.
void readChosenKeys(benchmark::State &state) {
    const std::string chosen = mapOfKeys(true), ordinary = mapOfKeys(false);
    const auto read = [](const std::string &text) {
        return secondsOf([&] { benchmark::DoNotOptimize(engine::json::decode(text)); });
    };
    double longest = 1;
    double usual = 1;
    for (auto _ : state) {
        longest = std::min(longest, read(chosen));
        usual = std::min(usual, read(ordinary));
    }
    state.counters["figure"] = longest / usual;
}
FIGURE(readChosenKeys, 3);

void writeTables(benchmark::State &state) {
    const Value value = engine::json::decode(tables());
    for (auto _ : state)
        benchmark::DoNotOptimize(engine::json::encode(value));
}
BENCHMARK(writeTables)->Unit(benchmark::kMillisecond);

void readColumn(benchmark::State &state) {
    const engine::ValueMap table = engine::json::decode(tables())["table0"].map();
    for (auto _ : state)
        for (const auto &[id, row] : table)
            benchmark::DoNotOptimize(row["column9"].integer());
}
BENCHMARK(readColumn)->Unit(benchmark::kMillisecond);

} // namespace
