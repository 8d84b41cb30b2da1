// How long players wait for the server's part of an answer when a hundred of them ask at the same moment.
#include "benchmarks/Figure.h"
#include "engine/device/Folder.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "gameserver/GameServer.h"

#include <algorithm>
#include <chrono>
#include <filesystem>

namespace {

using engine::HttpMessage;
using engine::Value;
using engine::ValueMap;
using gameserver::GameServer;

constexpr int players = 100;

// A server with a new file on the disk, and its players in the middle of their games.
class Crowd {
public:
    Crowd() {
        for (int i = 0; i < players; ++i)
            _keys.push_back(signIn(std::to_string(i)));
    }

    // Every player sends one command. The waiting times in milliseconds, the shortest first.
    std::vector<double> ask(const std::vector<engine::HttpField> &fields) {
        std::vector<HttpMessage> requests;
        for (const std::string &key : _keys)
            requests.push_back(make(fields, key));
        std::vector<double> waits;
        const auto begin = std::chrono::steady_clock::now();
        for (const HttpMessage &request : requests) {
            benchmark::DoNotOptimize(_server.answer(request));
            waits.push_back(
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
        }
        return waits;
    }

private:
    static std::string newFile() {
        const std::string path = engine::Folder::persistent().path("benchmark.db");
        for (const char *part : {"", "-wal", "-shm"})
            std::filesystem::remove(path + part);
        return path;
    }

    std::string signIn(const std::string &device) {
        const Value credentials = ValueMap{{"DeviceID", ValueMap{{"isLoggedIn", 1}, {"userId", "device" + device}}}};
        const std::string payload = engine::digest::base64Encode(engine::json::encode(credentials));
        const HttpMessage request{"POST", "host", "/authPE.php", {{"payload", payload}}, {}};
        return engine::json::decode(_server.answer(request).content)["auth"].text();
    }

    HttpMessage make(std::vector<engine::HttpField> fields, const std::string &key) {
        for (const auto &[name, content] :
             {std::pair{"auth", key.c_str()}, {"v", "1.7"}, {"b", "1"}, {"_t", "1700000000"}})
            fields.push_back({name, content});
        fields.push_back({"sig", gameserver::Signature().of(fields)});
        return {"POST", "host", "/index.php", fields, {{"X-Request-Id", std::to_string(++_requests)}}};
    }

    GameServer _server{{.assets = engine::Folder::resources().path("gameserver"),
                        .players = newFile(),
                        .signature = {},
                        .chat = "ws://host",
                        .trustsServices = false}};
    std::vector<std::string> _keys;
    int _requests = 0;
};

// What players send from one game to the next; the waits of that share of them.
double wait(benchmark::State &state, double share) {
    Crowd crowd;
    std::vector<double> waits;
    for (auto _ : state)
        for (const std::vector<engine::HttpField> &command :
             {std::vector<engine::HttpField>{{"c", "GameBefore"}},
              {{"c", "GamePowerupUse"}, {"powerUpType", "10"}, {"powerUpUses", "1"}},
              {{"c", "StatsLog"}, {"stat", "pocket_cards_used"}, {"statAmount", "1"}},
              {{"c", "GameAfterWin"}, {"coinsFound", "40"}, {"points", "12000"}, {"stampedeMode", "1"}},
              {{"c", "PlayerConvertXP"}},
              {{"c", "GetMe"}}}) {
            const std::vector<double> newWaits = crowd.ask(command);
            waits.insert(waits.end(), newWaits.begin(), newWaits.end());
        }
    std::sort(waits.begin(), waits.end());
    return waits[std::size_t(share * double(waits.size() - 1))];
}

void waitOfHalfThePlayers(benchmark::State &state) {
    state.counters["figure"] = wait(state, 0.5);
}
FIGURE(waitOfHalfThePlayers, 2);

void waitOfNearlyAllPlayers(benchmark::State &state) {
    state.counters["figure"] = wait(state, 0.99);
}
FIGURE(waitOfNearlyAllPlayers, 20);

} // namespace
