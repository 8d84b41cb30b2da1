#pragma once

#include "engine/device/Folder.h"
#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>

namespace gameserver {

// Reads game tables as designers write them: one row a line, the cells between tabs, the names of the columns on top.
// Lines that begin with "#" are remarks. Prices and rewards may stand in words, such as "needs 100 gems" or
// "gives 40 coins, 1 wild"; the items that they name stand in a table of their own.
class TableFile {
public:
    // The items are in the folder's "items.tsv". In every cell, {chat} stands for that address.
    TableFile(const engine::Folder &folder, std::string_view chatAddress);

    // The rows by their column "id", or by their number when there is none. Throws std::runtime_error with the file and
    // line of a mistake.
    engine::ValueMap read(const std::string &file) const;

private:
    engine::Value cell(std::string text) const;
    engine::Value tokens(std::string_view operation, std::string_view amounts) const;

    engine::Folder _folder;
    engine::ValueMap _items; // by name
    std::string _chatAddress;
};

} // namespace gameserver
