#pragma once

#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>

namespace stage {

// What the game server holds for the player of a game, wherever that server runs.
class Books {
public:
    virtual ~Books() = default;

    // A column of one of the player's rows, or "none".
    virtual std::string cell(const std::string &rowSet, const std::string &key, const std::string &column) = 0;
    virtual void setAmount(const std::string &rowSet, const std::string &key, int amount) = 0;
    // All rows of the player by row set and key: those that his game may know, or those of "server" for its own notes.
    virtual engine::ValueMap rows(std::string_view object) = 0;
    virtual engine::ValueList keyColumns(std::string_view rowSet) = 0;
};

} // namespace stage
