#pragma once

#include "engine/device/Folder.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace gameserver {

struct TableSources;

// What designers decide: the game tables, the rows of a new player, and which rows players and clubs have at all. Read
// from text files once, when the server starts; only the staff's levels change afterwards.
class Tables {
public:
    // Throws std::runtime_error with the files and lines of all mistakes. In every cell, {chat} stands for that
    // address.
    Tables(const engine::Folder &folder, std::string_view chatAddress);

    struct Table {
        engine::ValueMap rows; // by id, in the order of the file
        std::string hash;      // changes with the content
    };
    const std::map<std::string, Table, std::less<>> &all() const { return _tables; }
    std::string hashOfAll() const;
    std::int64_t version() const { return _version; } // see `tablesVersion`

    // None when there is no such row or column.
    engine::Value cell(std::string_view table, std::int64_t id, std::string_view column) const;
    // Empty when there is no such table.
    engine::ValueMap rows(std::string_view table) const;
    // The same for a table of the folder "private", which no client gets.
    engine::ValueMap privateRows(std::string_view table) const { return _private[table].map(); }
    // The value of a row of "settings", by name.
    engine::Value setting(std::string_view name) const;

    // Adds a row to a table that clients get, or replaces the one with its id.
    void put(const std::string &table, const engine::ValueMap &row);

    // For each kind of object the key columns of its row sets.
    const engine::ValueMap &objects() const { return _objects; }
    const engine::ValueMap &newPlayer() const { return _newPlayer; }

private:
    explicit Tables(const TableSources &sources);

    std::int64_t _version;
    std::map<std::string, Table, std::less<>> _tables;
    engine::ValueMap _private; // rows by table
    engine::ValueMap _objects;
    engine::ValueMap _newPlayer;
};

// What a cell with translations says in that language, or else in English. Any other cell is the same for all.
engine::Value translated(const engine::Value &cell, std::string_view language);

} // namespace gameserver
