#pragma once

#include "engine/device/Folder.h"
#include "engine/value/ValueMap.h"
#include "gameserver/rules/TableFile.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace gameserver {

// All that stands in the folder of the game tables, with the file and line of each row. Tables makes the server's own
// from it; the asset checker looks further, at what only the game reads.
struct TableSources {
    // In every cell, {chat} stands for that address.
    TableSources(const engine::Folder &folder, std::string_view chatAddress);

    Mistakes mistakes; // whatever the server can't read or use

    using Lines = std::vector<TableFile::Line>;
    std::map<std::string, Lines> tables;        // by name, from the folder "tables"
    std::map<std::string, Lines> privateTables; // from "private"
    std::int64_t version;                       // see `tablesVersion`
    engine::ValueMap objects;
    engine::ValueMap newPlayer;
};

} // namespace gameserver
