#pragma once

#include <string>

namespace stage {

// What the game server holds for the player of a game, wherever that server runs.
class Books {
public:
    virtual ~Books() = default;

    // A column of one of the player's rows, or "none".
    virtual std::string cell(const std::string &rowSet, const std::string &key, const std::string &column) = 0;
    virtual void setAmount(const std::string &rowSet, const std::string &key, int amount) = 0;
};

} // namespace stage
