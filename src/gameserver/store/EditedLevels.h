#pragma once

#include "engine/device/Folder.h"
#include "engine/value/ValueMap.h"

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace gameserver {

class Rows;
class Tables;

// The levels that the staff have made or changed on this server. They stand in "editedLevels.tsv" beside the players'
// file, written like any game table. What the editor can set of a level counts in place of the shipped row with the
// same id; all else is as shipped. Another window of the game may write that file too, and so may a designer by hand.
class EditedLevels {
public:
    // Puts those that the file has into the tables; without a players' file there is none. A mistake in it throws
    // std::runtime_error with its line; with `mustOpen` it is only logged, and keeps all of them out until `refresh` or
    // `change` finds it mended.
    EditedLevels(Tables &tables, const engine::Folder &assets, const std::string &players, bool mustOpen);

    // Takes in what others have written since. A mistake in it throws std::runtime_error with its line.
    void refresh();
    // Writes again what the disk has refused only at the end, when the editor knew it as saved. Call it now and then.
    void followDisk();
    // Keeps the level that `edit` makes of the newest ones, which nobody else changes meanwhile; or none. False, and
    // nothing has changed, when the disk doesn't take it.
    [[nodiscard]] bool change(const std::function<std::optional<engine::ValueMap>()> &edit);
    // Adds the level's row to the answer if it was edited: a game has the tables of the moment at which it started.
    void send(std::int64_t id, Rows &answer) const;

private:
    struct Edit {
        engine::ValueMap level;
        std::string before; // the version of the row that it has replaced; empty for a new level
    };

    void takeIn(const std::optional<std::string> &text);
    void addUnsaved(std::map<std::int64_t, engine::ValueMap> &levels, std::int64_t &nextId) const;
    void followGame(engine::ValueMap &edited, std::int64_t &nextId) const;
    std::string versionOf(const engine::Value &id) const; // empty when there is no such level
    void put(const engine::ValueMap &level);
    std::string with(const std::optional<engine::ValueMap> &level) const;

    Tables &_tables;
    engine::ValueMap _shipped; // the rows that came with the game, by id
    const engine::Folder _assets;
    std::optional<engine::Folder> _folder;
    std::optional<std::string> _text; // of the file, as it was read or written last; none while it lacks something
    std::set<std::int64_t> _ids;

    engine::Folder::Writing _writing;
    std::vector<Edit> _unsaved; // that the disk isn't known to have
    double _nextTry = 0;
};

} // namespace gameserver
