#pragma once

#include "engine/value/Value.h"
#include "tools/stage/town/Books.h"

#include <functional>
#include <memory>
#include <string>

namespace gameserver {
class GameServer;
class Rows;
} // namespace gameserver

namespace stage {

// The game server inside the game, and a look into its books.
class OwnServer : public Books {
public:
    // Serves at that host from now on. Throws a Failure if it can't start.
    explicit OwnServer(std::string_view host);
    // Looks at one of the players of a `Town`.
    OwnServer(std::shared_ptr<gameserver::GameServer> server, std::int64_t player)
        : _server(std::move(server)), _player(player) {}

    // Gives the player the rows of a file in tests/players/. For a game that hasn't signed in yet.
    void prepare(const std::string &name);
    // The player has seen every tutorial.
    void skipTutorials();
    // The player's games are of that level until one is won.
    void chooseLevel(int id);
    std::string cell(const std::string &rowSet, const std::string &key, const std::string &column) override;
    void setAmount(const std::string &rowSet, const std::string &key, int amount) override;
    engine::ValueMap rows(std::string_view object) override;
    engine::ValueList keyColumns(std::string_view rowSet) override;
    void setCell(const std::string &rowSet, const std::string &key, const std::string &column,
                 const engine::Value &value);
    int countPayments(); // of real money, that the server has granted

private:
    void withPlayer(const std::function<void(gameserver::Rows &, std::int64_t)> &work);

    std::shared_ptr<gameserver::GameServer> _server;
    std::int64_t _player = 0; // 0 stands for the one inside a game
};

} // namespace stage
