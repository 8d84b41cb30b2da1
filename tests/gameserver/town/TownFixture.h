#pragma once

#include "engine/base/Time.h"
#include "engine/value/Json.h"
#include "tests/gameserver/TablesFixture.h"

// For tests of events. The clock begins on a Friday at 08:00 UTC.
class TownFixture : public TablesFixture {
protected:
    static constexpr int hour = 60 * 60, day = 24 * hour;

    void skip(double seconds) { clock.setUtc(clock.utc() + seconds); }
    // In as many games as it takes.
    static void score(Client &player, std::int64_t points) {
        constexpr std::int64_t ofGame = 150'000;
        for (; points > ofGame; points -= ofGame)
            win(player, {{"points", std::to_string(ofGame)}});
        win(player, {{"points", std::to_string(points)}});
    }

    // As the game is told of them.
    std::vector<engine::Value> events(int type) {
        std::vector<engine::Value> found;
        for (const engine::Value &event : client->ask("EventSync")["events"].list())
            if (event["type"].integer() == type)
                found.push_back(event);
        return found;
    }
    std::string eventId(int type) { return std::to_string(events(type).at(0)["id"].integer()); }

    engine::Value leaders(int type, int offset = 0, int amount = 100) {
        return client->ask("EventLeaders", {{"eventId", std::to_string(type)},
                                            {"byType", "1"},
                                            {"offset", std::to_string(offset)},
                                            {"amount", std::to_string(amount)},
                                            {"friendsOnly", "0"}});
    }
    // "1001:1 2:2": the id and the rank of each line.
    static std::string ranks(const engine::Value &board) {
        std::string text;
        for (const engine::Value &line : board["scores"].list())
            text += (text.empty() ? "" : " ") + line["objectid"].text() + ":" + std::to_string(line["rank"].integer());
        return text;
    }
};
