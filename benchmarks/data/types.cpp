// How fast a start has its game tables, and what they take, against what the JSON library alone needs for the file.
#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "data/tables/TypeDataLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/device/Folder.h"
#include "engine/net/Network.h"
#include "engine/object/Loop.h"

#include <filesystem>
#include <simdjson.h>
#include <string>

namespace {

// A price, a reward, names and flags: what most tables consist of. Every tenth row has a longer text.
std::string row(int id) {
    const std::string number = std::to_string(id);
    return "\"" + number + "\":{\"id\":" + number + ",\"name\":\"item_" + number +
           "\",\"active\":1,\"sort_order\":" + std::to_string(id * 7919 % 1000) +
           R"(,"sprite":"ui/items/horseshoe","chance":0.25,"group":null,"cost":)" +
           R"("[{\"type\":\"cell\",\"rowSet\":\"currencies\",\"rowKey\":\"2\",\"column\":\"amount\",\"target\":\"100\"}]")" +
           ",\"body\":\"" + (id % 10 ? "" : "The quick coyote jumps over the lazy sheriff, and nobody in town minds.") +
           "\",\"start_time\":1700000000,\"end_time\":0}";
}

std::string makeFile() {
    std::string text = R"({"type":{)";
    for (int table = 0; text.size() < 20'000'000; ++table) {
        text += (table ? ",\"table" : "\"table") + std::to_string(table) + R"(":{"hash":"5d41402abc4b2a76","data":{)";
        for (int id = 1; id <= 1000; ++id)
            text += (id > 1 ? "," : "") + row(id);
        text += "}}";
    }
    return text + R"(},"defs":{"user":{"currencies":["type"]}},"deviceDefs":{}})";
}

const std::string &content() {
    static const std::string text = makeFile();
    return text;
}

// Puts the process back to its first moment, with the tables on the device and no network.
class Device {
public:
    Device() { restart(); }
    ~Device() { engine::Folder::persistent().remove("typeData.json"); }

    void restart() {
        engine::StaticState::resetAll();
        engine::Folder::setPersistent(std::filesystem::temp_directory_path() / "pellwick-bench");
        const engine::Folder &files = engine::Folder::persistent();
        if (!files.exists("typeData.json")) {
            files.write("typeData.json", content());
            files.exists("typeData.json"); // waits for the disk
        }
        engine::Network::setReachable(false);
    }
};

// How many times as long as the library alone a start takes to have the tables.
void loadTypes(benchmark::State &state) {
    simdjson::dom::parser parser;
    benchmark::DoNotOptimize(parser.parse(content()).error()); // the memory of both is made once
    Device device;
    TypeDataLoader(nullptr);
    double alone = 1;
    double whole = 1;
    for (auto _ : state) {
        device.restart();
        alone = std::min(alone, secondsOf([&] { benchmark::DoNotOptimize(parser.parse(content()).error()); }));
        whole = std::min(whole, secondsOf([] { TypeDataLoader(nullptr); }));
    }
    state.counters["milliseconds"] = whole * 1000;
    state.counters["figure"] = whole / alone;
}
FIGURE(loadTypes, 5);

// The longest frame, in milliseconds, while tables that the server has changed go to the file.
void keepTypes(benchmark::State &state) {
    Device device;
    double longest = 0;
    for (auto _ : state) {
        device.restart();
        engine::Network::setReachable(true);
        bool isAnswered = false;
        TypeDataLoader([&] { isAnswered = true; });
        std::string hashes;
        for (const std::string &table : TypeSelect::tableList())
            hashes += (hashes.empty() ? "\"" : ",\"") + table + R"(":"5d41402abc4b2a76")";
        engine::Network::serve(Config::HostName, [&](const auto &) {
            return engine::HttpAnswer{200, R"({"code":1,"hashes":{)" + hashes +
                                               R"(},"ins":[{"0":"TypeAppend","table":"table0","data":{"1":{}}}]})"};
        });
        for (int rest = 100; rest > 0; rest -= isAnswered)
            longest = std::max(longest, secondsOf([] { engine::Loop::frame(0.02); }));
    }
    state.counters["figure"] = longest * 1000;
}
BENCHMARK(keepTypes)->Unit(benchmark::kMillisecond);

// Bytes of memory for each byte of the file.
void holdTypes(benchmark::State &state) {
    Device device;
    double used = 0;
    for (auto _ : state) {
        device.restart();
        const double before = memoryInUse();
        TypeDataLoader(nullptr);
        used = memoryInUse() - before;
    }
    state.counters["figure"] = used / double(content().size());
}
FIGURE(holdTypes, 4);

// The first look into a table makes its rows.
void openTable(benchmark::State &state) {
    Device device;
    for (auto _ : state) {
        state.PauseTiming();
        device.restart();
        TypeDataLoader(nullptr);
        state.ResumeTiming();
        benchmark::DoNotOptimize(TypeSelect::Select("table0", 500));
    }
}
BENCHMARK(openTable)->Unit(benchmark::kMillisecond)->Iterations(20);

// A thousand settings by name, as a busy screen reads them.
void readSettings(benchmark::State &state) {
    engine::ValueMap rows;
    for (int id = 1; id <= 500; ++id)
        rows.set(std::to_string(id), engine::ValueMap{{"name", "setting_number_" + std::to_string(id)}, {"value", id}});
    TypeSelect::registerTable(std::make_shared<TypeTable>("settings", rows));
    for (auto _ : state)
        for (int read = 0; read < 1000; ++read)
            benchmark::DoNotOptimize(Helpers::settingInt("setting_number_250"));
}
FIGURE(readSettings, 0.2);

} // namespace
