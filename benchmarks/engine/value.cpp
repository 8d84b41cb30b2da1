// How fast and how small game tables are as values, against what the JSON library alone needs for the same text.
#include "engine/value/Json.h"
#include "engine/value/ValueMap.h"

#include <benchmark/benchmark.h>
#include <malloc.h>
#include <map>
#include <random>
#include <simdjson.h>
#include <string>

namespace {

using engine::Value;

// An ordinary answer, and all tables of the game.
constexpr std::int64_t sizes[] = {1'000'000, 20'000'000};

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
        return "\"" + std::string(words[below(8)]) + "\"";
    }
}

// Tables of 2000 rows by id, with 10 to 30 columns each.
std::string makeTables(std::size_t size) {
    std::mt19937 random(7);
    std::string text = "{";
    for (int table = 0; text.size() < size; ++table) {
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

const std::string &tables(std::int64_t size = sizes[0]) {
    static std::map<std::int64_t, std::string> texts;
    std::string &text = texts[size];
    if (text.empty())
        text = makeTables(std::size_t(size));
    return text;
}

double memoryInUse() {
    const auto memory = mallinfo2();
    return double(memory.uordblks + memory.hblkhd);
}

void parseWithLibraryAlone(benchmark::State &state) {
    const std::string &text = tables(state.range());
    for (auto _ : state) {
        simdjson::dom::parser parser;
        benchmark::DoNotOptimize(parser.parse(text).error());
    }
    state.SetBytesProcessed(std::int64_t(state.iterations() * text.size()));
}
BENCHMARK(parseWithLibraryAlone)->Arg(sizes[0])->Arg(sizes[1])->Unit(benchmark::kMicrosecond);

void parseWithLibraryAgain(benchmark::State &state) {
    const std::string &text = tables(state.range());
    simdjson::dom::parser parser;
    for (auto _ : state)
        benchmark::DoNotOptimize(parser.parse(text).error());
    state.SetBytesProcessed(std::int64_t(state.iterations() * text.size()));
}
BENCHMARK(parseWithLibraryAgain)->Arg(sizes[0])->Arg(sizes[1])->Unit(benchmark::kMicrosecond);

void decodeTables(benchmark::State &state) {
    const std::string &text = tables(state.range());
    double used = 0;
    for (auto _ : state) {
        const double before = memoryInUse();
        Value value = engine::json::decode(text);
        state.PauseTiming();
        used = memoryInUse() - before;
        value = nullptr;
        state.ResumeTiming();
    }
    state.counters["memoryPerTextByte"] = used / double(text.size());
    state.SetBytesProcessed(std::int64_t(state.iterations() * text.size()));
}
BENCHMARK(decodeTables)->Arg(sizes[0])->Arg(sizes[1])->Unit(benchmark::kMicrosecond);

void encodeTables(benchmark::State &state) {
    const Value value = engine::json::decode(tables());
    for (auto _ : state)
        benchmark::DoNotOptimize(engine::json::encode(value));
    state.SetBytesProcessed(std::int64_t(state.iterations() * tables().size()));
}
BENCHMARK(encodeTables)->Unit(benchmark::kMillisecond);

void readColumns(benchmark::State &state) {
    const Value table = engine::json::decode(tables())["table0"];
    for (auto _ : state)
        for (const auto &[id, row] : table.map())
            benchmark::DoNotOptimize(row["column9"].integer());
    state.SetItemsProcessed(std::int64_t(state.iterations() * table.map().size()));
}
BENCHMARK(readColumns)->Unit(benchmark::kMicrosecond);

} // namespace
