#pragma once

#include "engine/value/Value.h"

#include <memory>
#include <string>

namespace gameserver {
class GameServer;
}

namespace stage {

// The game server inside the game, and a look into its books.
class OwnServer {
public:
    // Serves at that host from now on. Throws a Failure if it can't start.
    explicit OwnServer(std::string_view host);

    // Gives the player the rows of a file in tests/players/. For a game that hasn't signed in yet.
    void prepare(const std::string &name);
    // The player has seen every tutorial.
    void skipTutorials();
    // The player's games are of that level until one is won.
    void chooseLevel(int id);
    // A column of one of the player's rows, or "none".
    std::string cell(const std::string &rowSet, const std::string &key, const std::string &column);
    void setAmount(const std::string &rowSet, const std::string &key, int amount);
    void setCell(const std::string &rowSet, const std::string &key, const std::string &column,
                 const engine::Value &value);

private:
    std::shared_ptr<gameserver::GameServer> _server;
};

} // namespace stage
