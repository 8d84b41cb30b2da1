#pragma once

#include "engine/device/Folder.h"
#include "engine/value/ValueMap.h"

#include <cstdint>
#include <optional>
#include <set>
#include <string>

namespace gameserver {

class Rows;
class Tables;

// The levels that the staff have made or changed on this server. They stand in "editedLevels.tsv" beside the players'
// file, written like any game table, and take the place of the shipped rows with the same ids.
class EditedLevels {
public:
    // Puts those that the file has into the tables; without a players' file there is none. A mistake in it throws
    // std::runtime_error with its line; with `mustOpen` the file is set aside instead.
    EditedLevels(Tables &tables, const engine::Folder &assets, const std::string &players, bool mustOpen);

    // False, and nothing has changed, when the disk doesn't take it.
    [[nodiscard]] bool keep(const engine::ValueMap &level);
    // Adds the level's row to the answer if it was edited: a game has the tables of the moment at which it started.
    void send(std::int64_t id, Rows &answer) const;

private:
    void read(const engine::Folder &assets);
    void put(const engine::ValueMap &level);

    Tables &_tables;
    std::optional<engine::Folder> _folder;
    std::set<std::int64_t> _ids;
};

} // namespace gameserver
