// How long the commands of a hundred players take on the server. Each player sends ten of them a second, far more than
// one who plays. And how long a leaderboard or the search for a club takes in a town of ten thousand.
#include "benchmarks/Figure.h"
#include "benchmarks/Measure.h"
#include "engine/base/Time.h"
#include "engine/device/Folder.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "gameserver/GameServer.h"
#include "gameserver/store/Rows.h"

#include <algorithm>
#include <chrono>
#include <filesystem>

namespace {

using engine::HttpMessage;
using engine::Value;
using engine::ValueMap;
using gameserver::GameServer;

constexpr int players = 100;

// What a player sends from one game to the next.
const std::vector<engine::HttpField> road[] = {{{"c", "GetMe"}},
                                               {{"c", "GameBefore"}},
                                               {{"c", "GamePowerupUse"}, {"powerUpType", "10"}, {"powerUpUses", "1"}},
                                               {{"c", "StatsLog"}, {"stat", "pocket_cards_used"}, {"statAmount", "1"}},
                                               {{"c", "GameAfterWin"},
                                                {"coinsFound", "40"},
                                                {"points", "12000"},
                                                {"stampedeMode", "1"},
                                                {"chest", "0"},
                                                {"streakReward", "[]"},
                                                {"powerupRewards", "[]"},
                                                {"quickDrawRewards", "0"}},
                                               {{"c", "PlayerConvertXP"}},
                                               {{"c", "PlayerConvertXP"}},
                                               {{"c", "PlayerConvertXP"}}};

// A server with a new file on the disk, and its players in the middle of their games.
class Crowd {
public:
    Crowd() {
        for (int i = 0; i < players; ++i)
            _players.push_back({signIn(std::to_string(i)), _chance.decimal(0, 100), std::size_t(i)});
    }

    // Plays for that many seconds. How long each command waited for its answer, in milliseconds, the shortest first.
    // The players' time passes only while the server works or nobody asks.
    std::vector<double> play(double seconds) {
        std::vector<double> waits;
        for (double now = 0; now < 1000 * seconds;) {
            std::vector<Player *> asking;
            std::vector<HttpMessage> requests;
            for (Player &player : _players)
                if (player.asksAt <= now) {
                    asking.push_back(&player);
                    requests.push_back(make(road[player.step++ % std::size(road)], player.key));
                }
            const auto begin = std::chrono::steady_clock::now();
            benchmark::DoNotOptimize(_server.answer(requests));
            now += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
            for (Player *player : asking) {
                waits.push_back(now - player->asksAt);
                player->asksAt = now + _chance.decimal(0, 200);
            }
            now = std::max(now, std::min_element(_players.begin(), _players.end())->asksAt);
        }
        std::sort(waits.begin(), waits.end());
        return waits;
    }

    // So many more players have scored in today's tournament.
    void fillTournament(int entrants) {
        const auto run =
            _server.calendar().running(gameserver::EventType::SoloTournament, std::int64_t(engine::Time::utc()));
        _server.withOwnPlayer([&](gameserver::Rows &rows, std::int64_t newest) {
            for (std::int64_t id = newest + 1; id <= newest + entrants; ++id) {
                rows.at({"user", id, "users", ""}).set("name", "Rider " + std::to_string(id));
                rows.at({"run", run->id, "entries", std::to_string(id)})
                    .set("room", 1)
                    .set("score", _chance.whole(1, 300'000));
            }
        });
    }

    // So many more players are in clubs of ten, which have all scored this week. Gives the id of one of the clubs.
    std::int64_t fillClubs(int members) {
        constexpr int seats = 10;
        std::int64_t club = 0;
        for (int number = 0; number < members / seats; ++number) {
            const std::string name = "Riders " + std::to_string(number), key = signIn(name);
            _server.withOwnPlayer([](gameserver::Rows &rows, std::int64_t founder) {
                rows.at({"user", founder, "currencies", "2"}).set("amount", 10'000);
                rows.at({"user", founder, "stats", "wins"}).set("c", 100);
            });
            _server.answer(
                make({{"c", "AllianceCreate"}, {"name", name}, {"joinRules", "0"}, {"news", ""}, {"description", name}},
                     key));
            _server.withOwnPlayer([&](gameserver::Rows &rows, std::int64_t founder) {
                club = rows.at({"user", founder, "users", ""}).number("alliance");
                seat(rows, club, seats - 1);
            });
        }
        return club;
    }

    // The slowest of the commands, each at its median, in milliseconds.
    double slowestOf(const std::vector<std::vector<engine::HttpField>> &commands) {
        double slowest = 0;
        for (const auto &command : commands) {
            std::vector<double> times(21);
            std::ranges::generate(times, [&] { return timeOf(command); });
            slowest = std::max(slowest, median(std::move(times)));
        }
        return slowest;
    }

private:
    struct Player {
        std::string key;
        double asksAt;
        std::size_t step;

        bool operator<(const Player &other) const { return asksAt < other.asksAt; }
    };

    double timeOf(const std::vector<engine::HttpField> &command) {
        const HttpMessage request = make(command, _players.front().key);
        return 1000 * secondsOf([&] { benchmark::DoNotOptimize(_server.answer(request)); });
    }

    void seat(gameserver::Rows &rows, std::int64_t club, int mates) {
        for (std::int64_t id = 1000 * club; id < 1000 * club + mates; ++id) {
            const std::string name = "Rider " + std::to_string(id);
            rows.at({"user", id, "users", ""}).set("name", name).set("alliance", club);
            rows.at({"alliance", club, "members", std::to_string(id)}).set("name", name).set("rank", 1);
        }
        const auto week =
            _server.calendar().running(gameserver::EventType::ClubCollection, std::int64_t(engine::Time::utc()));
        rows.at({"run", week->id, "entries", std::to_string(club)})
            .set("room", 1)
            .set("score", _chance.whole(1, 30'000));
    }

    static std::string newFile() {
        const std::string path = engine::Folder::persistent().path("benchmark.db");
        for (const char *part : {"", "-wal", "-shm"})
            std::filesystem::remove(path + part);
        return path;
    }

    std::string signIn(const std::string &device) {
        const Value credentials =
            ValueMap{{"DeviceID", ValueMap{{"isLoggedIn", 1}, {"userId", device}, {"authKey", device}}}};
        const std::string payload = engine::digest::base64Encode(engine::json::encode(credentials));
        const HttpMessage request{"POST", "host", "/authPE.php", {{"payload", payload}}, {}};
        return engine::json::decode(_server.answer(request).content)["auth"].text();
    }

    HttpMessage make(std::vector<engine::HttpField> fields, const std::string &key) {
        for (const auto &[name, content] :
             {std::pair{"auth", key.c_str()}, {"v", "1.7"}, {"b", "1"}, {"_t", "1700000000"}})
            fields.push_back({name, content});
        fields.push_back({"sig", engine::Signature().of(fields)});
        return {"POST", "host", "/index.php", fields, {{"X-Request-Id", std::to_string(++_requests)}}};
    }

    GameServer _server{{.assets = engine::Folder::resources().path("gameserver"),
                        .players = newFile(),
                        .signature = {},
                        .chat = "ws://host",
                        .isInsideGame = false}};
    engine::Random _chance{7};
    std::vector<Player> _players;
    int _requests = 0;
};

double wait(benchmark::State &state, double share) {
    std::vector<double> waits;
    for (auto _ : state)
        waits = Crowd().play(10);
    return waits[std::size_t(share * double(waits.size() - 1))];
}

void waitOfHalfTheCommands(benchmark::State &state) {
    state.counters["figure"] = wait(state, 0.5);
}
FIGURE(waitOfHalfTheCommands, 2);

void waitOfNearlyAllCommands(benchmark::State &state) {
    state.counters["figure"] = wait(state, 0.99);
}
FIGURE(waitOfNearlyAllCommands, 20);

void leaderboardOfTenThousand(benchmark::State &state) {
    const std::vector<std::vector<engine::HttpField>> commands = {
        {{"c", "EventLeaders"},
         {"eventId", "2"},
         {"byType", "1"},
         {"offset", "0"},
         {"amount", "25"},
         {"friendsOnly", "0"}},
        {{"c", "EventTierInfo"}, {"eventId", "2"}, {"idIsType", "1"}, {"includeFriendData", "1"}},
        {{"c", "EventAnimatedLeaderboard"}, {"eventType", "2"}, {"pointsEarned", "0"}}};
    Crowd crowd;
    crowd.fillTournament(10'000);
    for (auto _ : state)
        state.counters["figure"] = crowd.slowestOf(commands);
}
FIGURE(leaderboardOfTenThousand, 5);

void clubsOfTenThousand(benchmark::State &state) {
    Crowd crowd;
    const std::int64_t club = crowd.fillClubs(10'000);
    if (club == 0)
        return state.SkipWithError("no club was founded");
    const std::vector<std::vector<engine::HttpField>> commands = {
        {{"c", "AllianceSearch"}, {"query", ""}},
        {{"c", "AllianceSearch"}, {"query", "riders"}},
        {{"c", "AllianceSearch"}, {"query", "no such club"}},
        {{"c", "AllianceQuickView"}, {"allianceId", std::to_string(club)}},
        {{"c", "EventLeaders"},
         {"eventId", "1"},
         {"byType", "1"},
         {"offset", "0"},
         {"amount", "25"},
         {"friendsOnly", "0"}}};
    for (auto _ : state)
        state.counters["figure"] = crowd.slowestOf(commands);
}
FIGURE(clubsOfTenThousand, 5);

} // namespace
