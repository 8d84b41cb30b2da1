#include "gameserver/store/EditedLevels.h"

#include "contract/Levels.h"
#include "engine/base/Log.h"
#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "gameserver/rules/Layout.h"
#include "gameserver/rules/TableCheck.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Rows.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace gameserver {

using engine::Value;
using engine::ValueMap;

namespace {

constexpr const char *table = "editedLevels";
constexpr const char *file = "editedLevels.tsv";

// Levels that have made way for shipped ones, and those that were written by hand without an id, have ids from here on,
// which no version of the game ships.
constexpr std::int64_t firstFreeId = 1'000'000;

// What the editor sets.
constexpr const char *editedColumns[] = {"status",           "face_down_stack",  "min_streak",
                                         "phase_one_length", "phase_two_length", "layout"};

std::string englishName(const Value &level) {
    return engine::convert::toText(translated(level["name"], "en"));
}

// The staff can't translate in the editor, and no shipped name lacks its translations.
bool isMadeByStaff(const ValueMap &level) {
    return englishName(level) == engine::convert::toText(level["name"]);
}

// An approval of earlier days, when less was asked of a level.
void withdrawIfUnfit(TableFile::Line &line) {
    if (line.row["status"].text() != "Approved")
        return;
    if (const std::string obstacle = obstacleToApproval(line.row); !obstacle.empty()) {
        engine::log::plain(line.place + ": " + obstacle + "; it waits for approval again");
        line.row.set("status", "Pending");
    }
}

} // namespace

EditedLevels::EditedLevels(Tables &tables, const engine::Folder &assets, const std::string &players, bool mustOpen)
    : _tables(tables), _assets(assets) {
    if (players.empty())
        return;
    for (const auto [id, level] : tables.rows("levels"))
        _shipped.set(id, level);
    _folder.emplace(std::filesystem::absolute(players).parent_path());
    try {
        refresh();
    } catch (const std::runtime_error &mistake) {
        if (!mustOpen)
            throw;
        engine::log::error(mistake.what());
    }
}

void EditedLevels::refresh() {
    if (!_folder)
        return;
    takeIn(_folder->read(file));
    const bool lacksSome = !_text && (_folder->exists(file) || !_unsaved.empty());
    if (lacksSome && !change([] { return std::optional<ValueMap>(); }))
        engine::log::plain("what is new in levels can't be written to " + _folder->path(file));
}

void EditedLevels::followDisk() {
    constexpr double pause = 10; // seconds
    if (_writing || engine::Time::sinceStart() < _nextTry)
        return;
    _nextTry = engine::Time::sinceStart() + pause;
    refresh();
}

// By then it is known whether the disk has kept what was written last.
void EditedLevels::takeIn(const std::optional<std::string> &text) {
    if (_writing)
        _unsaved.clear();
    const bool isThere = text || _folder->exists(file); // one that can't be read is a mistake too
    if (_unsaved.empty() && (text ? text == _text : !isThere))
        return;
    Mistakes mistakes;
    std::vector<TableFile::Line> lines;
    if (isThere)
        lines = TableFile(_assets, "", mistakes).in(*_folder).read(table);
    std::int64_t nextId = firstFreeId;
    for (const TableFile::Line &line : lines)
        if (!line.hasMadeId())
            nextId = std::max(nextId, line.row["id"].integer() + 1);
    const std::int64_t firstNewId = nextId;
    for (TableFile::Line &line : lines) {
        if (line.hasMadeId())
            line.row.set("id", nextId++);
        followGame(line.row, nextId);
        withdrawIfUnfit(line);
        checkLevel(line, mistakes);
    }
    mistakes.throwIfAny();
    std::map<std::int64_t, ValueMap> levels;
    for (const TableFile::Line &line : lines)
        levels.emplace(line.row["id"].integer(), line.row);
    addUnsaved(levels, nextId);
    _ids.clear();
    for (const auto &[id, level] : levels)
        put(level);
    _text = nextId == firstNewId && _unsaved.empty() ? text : std::nullopt;
}

// Where somebody else has changed the same level since, or made another with its id, it gets an id of its own.
void EditedLevels::addUnsaved(std::map<std::int64_t, ValueMap> &levels, std::int64_t &nextId) const {
    for (const Edit &edit : _unsaved) {
        ValueMap level = edit.level.deepCopy();
        const auto there = levels.find(level["id"].integer());
        if (there != levels.end() && versionOfLevel(there->second) != edit.before)
            level.set("id", nextId++);
        levels.insert_or_assign(level["id"].integer(), level);
    }
}

// The game may have become newer since the level was edited. If it ships another level with that id by now, the edited
// one gets an id of its own, and the staff look at it again unless they had made it anew.
void EditedLevels::followGame(ValueMap &edited, std::int64_t &nextId) const {
    const Value shipped = _shipped[engine::convert::toText(edited["id"])];
    if (!shipped.isMap())
        return;
    if (const std::string name = englishName(edited); !name.empty() && name != englishName(shipped)) {
        edited.set("id", nextId++);
        if (!isMadeByStaff(edited) && edited["status"].text() == "Approved")
            edited.set("status", "Pending");
        return;
    }
    ValueMap level = shipped.map().deepCopy();
    for (const char *column : editedColumns)
        if (!engine::convert::toText(edited[column]).empty())
            level.set(column, edited[column]);
    edited = level;
}

std::string EditedLevels::versionOf(const Value &id) const {
    const Value level = _tables.rows("levels")[engine::convert::toText(id)];
    return level.isMap() ? versionOfLevel(level.map()) : "";
}

void EditedLevels::put(const ValueMap &level) {
    _tables.put("levels", level);
    _ids.insert(level["id"].integer());
}

bool EditedLevels::change(const std::function<std::optional<ValueMap>()> &edit) {
    std::optional<ValueMap> level;
    const auto editNewest = [&](const std::optional<std::string> &text) {
        takeIn(text);
        level = edit();
        const bool lacksSome = !_text && (text || !_unsaved.empty());
        return level || lacksSome ? _text = with(level) : std::nullopt;
    };
    if (!_folder) {
        level = edit();
    } else if (const engine::Folder::Writing writing = _folder->update(file, editNewest)) {
        _writing = writing;
        if (level)
            _unsaved.push_back({*level, versionOf((*level)["id"])});
    } else {
        return false;
    }
    if (level)
        put(*level);
    return true;
}

// The file's text, with that level in it.
std::string EditedLevels::with(const std::optional<ValueMap> &level) const {
    std::set<std::int64_t> ids = _ids;
    if (level)
        ids.insert((*level)["id"].integer());
    std::vector<ValueMap> levels;
    for (const std::int64_t id : ids) {
        const bool isNewest = level && id == (*level)["id"].integer();
        levels.push_back(isNewest ? *level : _tables.rows("levels")[std::to_string(id)].map());
    }
    const ValueMap known = _tables.rows("levels");
    return TableFile::write(levels, known.empty() ? ValueMap() : (*known.begin()).value.map());
}

void EditedLevels::send(std::int64_t id, Rows &answer) const {
    if (!_ids.contains(id))
        return;
    const std::string key = std::to_string(id);
    answer.instruct("level " + key,
                    {{"0", "TypeAppend"}, {"table", "levels"}, {"data", ValueMap{{key, _tables.rows("levels")[key]}}}});
}

} // namespace gameserver
