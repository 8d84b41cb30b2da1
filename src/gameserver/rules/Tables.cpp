#include "gameserver/rules/Tables.h"

#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "gameserver/rules/TableCheck.h"

#include <filesystem>
#include <set>
#include <stdexcept>

namespace gameserver {

using engine::Value;
using engine::ValueMap;

namespace {

ValueMap readMap(const engine::Folder &folder, std::string_view file) {
    std::string error;
    const Value value = engine::json::decode(folder.read(file).value_or(""), &error);
    if (!value.isMap())
        throw std::runtime_error(folder.path(file) + ": " + (error.empty() ? "not a JSON object" : error));
    return value.map();
}

// Each is a file or a folder.
std::set<std::string> tablesIn(const std::string &place) {
    std::set<std::string> names;
    for (const auto &entry : std::filesystem::directory_iterator(place))
        if (entry.is_directory() || entry.path().extension() == ".tsv")
            names.insert(entry.path().stem());
    return names;
}

ValueMap readRows(const TableFile &reader, const std::string &place, const std::string &table) {
    ValueMap rows;
    for (const TableFile::Line &line : reader.read(place + "/" + table)) {
        checkRow(table, line);
        rows.set(line.id(), line.row);
    }
    return rows;
}

std::string hashOf(const ValueMap &rows) {
    return engine::digest::md5(engine::json::encode(rows));
}

} // namespace

Tables::Tables(const engine::Folder &folder, std::string_view chatAddress)
    : _objects(readMap(folder, "objects.json")), _newPlayer(readMap(folder, "newPlayer.json")) {
    const TableFile reader(folder, chatAddress);
    for (const std::string &name : tablesIn(folder.path("tables"))) {
        const ValueMap rows = readRows(reader, "tables", name);
        _tables.emplace(name, Table{rows, hashOf(rows)});
    }
    if (folder.exists("private"))
        for (const std::string &name : tablesIn(folder.path("private")))
            _private.set(name, readRows(reader, "private", name));
}

Value Tables::cell(std::string_view table, std::int64_t id, std::string_view column) const {
    return rows(table)[std::to_string(id)][column];
}

ValueMap Tables::rows(std::string_view table) const {
    const auto found = _tables.find(table);
    return found == _tables.end() ? ValueMap() : found->second.rows;
}

void Tables::put(const std::string &table, const ValueMap &row) {
    Table &changed = _tables[table];
    changed.rows.set(engine::convert::toText(row["id"]), row);
    changed.hash = engine::digest::md5(changed.hash + hashOf(row));
}

Value Tables::setting(std::string_view name) const {
    for (const auto [id, row] : rows("settings"))
        if (row["name"].text() == name)
            return row["value"];
    return {};
}

Value translated(const Value &cell, std::string_view language) {
    const Value texts = engine::json::decode(cell.text());
    if (!texts.isMap())
        return cell;
    return texts[texts.map().has(language) ? language : "en"];
}

} // namespace gameserver
