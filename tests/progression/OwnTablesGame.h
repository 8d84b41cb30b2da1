#pragma once

#include "core/config/Config.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/net/Network.h"
#include "gameserver/store/Rows.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "tests/gameserver/TablesFixture.h"
#include "tests/support/Driver.h"

// The whole game on its own game server, with tables that the test writes before `enter`.
class OwnTablesGame : public TablesFixture {
protected:
    ~OwnTablesGame() override { engine::Scene::clear(); }

    // Up to the welcome screen, where none of the lobby's services runs.
    void enter() {
        gameserver::GameServer::Setup setup;
        setup.assets = assets;
        town = gameserver::GameServer::serve(Config::HostName, setup);
        engine::Network::serve(
            Config::HostName, [this, real = *engine::Network::server(Config::HostName)](const auto &request) {
                const std::string command(request.field("c"));
                ++asked[command];
                return command == refused ? engine::HttpAnswer{200, R"({"code": 0})"} : real(request);
            });
        engine::Scene::setContent([] { engine::Template::load("scene")->make(); });
        engine::Scene::load();
        ASSERT_TRUE(player.until("contextWelcome", 30)) << player.tree();
        player.step(1);
        Config::setBatchServerRequests(false);
    }

    template <class Service> engine::Ref<Service> add() {
        const auto service = build("<object/>")->add<Service>();
        player.step(0.5);
        return service;
    }
    // Timers go by game time, so the last minute is played.
    void later(double seconds) {
        const double played = std::min(seconds, 60.0);
        player.skip(seconds - played);
        player.step(played + 0.5);
    }

    // On the server, and then in the game.
    void give(const char *rowSet, const char *key, const engine::ValueMap &columns) {
        town->withOwnPlayer([&](gameserver::Rows &rows, std::int64_t id) {
            for (const auto [column, value] : columns)
                rows.at({"user", id, rowSet, key}).set(column, value);
        });
        ServerBase::GetMe(nullptr);
        player.step(0.5);
    }
    static std::shared_ptr<MarrowenRow> row(const char *rowSet, int key) { return (*Game::Me())[rowSet]->get({key}); }
    static int coins() { return row("currencies", 2)->getInt("amount"); }

    Driver player;
    std::shared_ptr<gameserver::GameServer> town;
    std::map<std::string, int> asked; // how often each command came
    std::string refused = "nothing";  // this one gets a no
};
