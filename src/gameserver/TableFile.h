#pragma once

#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>

namespace gameserver {

// Reads game tables as designers write them: one row a line, the cells between tabs, the names of the columns on top.
// Lines that begin with "#" are remarks. Prices and rewards may stand in words, such as "needs 100 gems" or
// "gives 40 coins, 1 wild"; the items that they name stand in a table of their own.
class TableFile {
public:
    // In every cell, {chat} stands for that address.
    TableFile(const std::string &items, std::string_view chatAddress);

    // The rows by their column "id", or by their number when there is none. Throws std::runtime_error with the file and
    // line of a mistake.
    engine::ValueMap read(const std::string &path) const;

private:
    engine::Value cell(std::string text) const;
    engine::Value tokens(std::string_view operation, std::string_view amounts) const;

    engine::ValueMap _items; // by name
    std::string _chatAddress;
};

} // namespace gameserver
