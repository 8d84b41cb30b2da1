#include "gameserver/store/EditedLevels.h"

#include "engine/base/Log.h"
#include "gameserver/rules/Layout.h"
#include "gameserver/rules/TableCheck.h"
#include "gameserver/rules/Tables.h"
#include "gameserver/store/Rows.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace gameserver {

using engine::ValueMap;

namespace {

constexpr const char *table = "editedLevels";
constexpr const char *file = "editedLevels.tsv";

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
    _folder.emplace(std::filesystem::absolute(players).parent_path());
    try {
        refresh();
    } catch (const std::runtime_error &mistake) {
        if (!mustOpen)
            throw;
        const std::string aside = _folder->path(file) + ".damaged";
        engine::log::error(mistake.what() + ("; the file is kept as " + aside));
        std::error_code ignored;
        std::filesystem::rename(_folder->path(file), aside, ignored);
    }
}

void EditedLevels::refresh() {
    if (_folder)
        takeIn(_folder->read(file));
}

void EditedLevels::takeIn(const std::optional<std::string> &text) {
    if (text ? text == _text : !_folder->exists(file)) // one that can't be read is a mistake too
        return;
    Mistakes mistakes;
    std::vector<TableFile::Line> lines = TableFile(_assets, "", mistakes).in(*_folder).read(table);
    for (TableFile::Line &line : lines) {
        withdrawIfUnfit(line);
        checkLevel(line, mistakes);
    }
    mistakes.throwIfAny();
    _ids.clear();
    for (const TableFile::Line &line : lines)
        put(line.row);
    _text = text;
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
        return level ? _text = with(*level) : std::nullopt;
    };
    if (!_folder)
        level = edit();
    else if (!_folder->update(file, editNewest))
        return false;
    if (level)
        put(*level);
    return true;
}

// The file's text, with that level in it.
std::string EditedLevels::with(const ValueMap &level) const {
    std::set<std::int64_t> ids = _ids;
    ids.insert(level["id"].integer());
    std::vector<ValueMap> levels;
    for (const std::int64_t id : ids)
        levels.push_back(id == level["id"].integer() ? level : _tables.rows("levels")[std::to_string(id)].map());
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
