/*
 * Gives each test its own copy of the server's tables and deletes it afterwards. A test changes
 * tables with `table` first, then calls `start`, which makes the server and the client that signs
 * in to it; `refusal` and `win` need that client or another started one.
 */
#pragma once

#include "tests/gameserver/Client.h"
#include "tests/support/EngineTest.h"

#include <filesystem>
#include <fstream>

// A server with a copy of the shipped tables, some of which a test replaces before `start`, and one player.
class TablesFixture : public EngineTest {
protected:
    TablesFixture() {
        // A run that was killed may have left its copy behind, and old tables would mix with the
        // new ones.
        std::filesystem::remove_all(assets);
        std::filesystem::copy(engine::Folder::resources().path("gameserver"), assets,
                              std::filesystem::copy_options::recursive);
    }
    ~TablesFixture() override { std::filesystem::remove_all(assets); }

    // With "|" for the tabs.
    void table(const std::string &name, std::string text, std::ios::openmode mode = std::ios::trunc) const {
        std::ranges::replace(text, '|', '\t');
        // A table may also be a folder of that name; it goes, so that only the new text counts.
        if (mode == std::ios::trunc)
            std::filesystem::remove_all(assets + "/tables/" + name);
        std::ofstream(assets + "/tables/" + name + ".tsv", mode) << text << "\n";
    }
    void start(const std::string &players = {}) {
        server.emplace(gameserver::GameServer::Setup{assets, players, Client::signature, "ws://host"});
        client.emplace(*server).start();
    }
    // Empty when it is done.
    std::string refusal(const std::string &command, const Client::Fields &fields = {}) {
        return client->ask(command, fields)["refused"].text();
    }
    static void win(Client &player, const Client::Fields &fields = {}) {
        player.ask("GameBefore");
        player.report("GameAfterWin", fields);
    }

    const std::string assets = engine::Folder::persistent().path("tables");
    std::optional<gameserver::GameServer> server;
    // Declared after the server, so it is destroyed before it.
    std::optional<Client> client;
};
