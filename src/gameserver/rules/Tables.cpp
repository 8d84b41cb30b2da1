#include "gameserver/rules/Tables.h"

#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "gameserver/rules/TableCheck.h"

#include <filesystem>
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

} // namespace

Tables::Tables(const engine::Folder &folder, std::string_view chatAddress)
    : _objects(readMap(folder, "objects.json")), _newPlayer(readMap(folder, "newPlayer.json")) {
    const TableFile reader(folder, chatAddress);
    for (const auto &entry : std::filesystem::directory_iterator(folder.path("tables")))
        if (entry.is_directory() || entry.path().extension() == ".tsv")
            _tables.try_emplace(entry.path().stem());
    for (auto &[name, table] : _tables) {
        for (const TableFile::Line &line : reader.read("tables/" + name)) {
            checkRow(name, line);
            table.rows.set(line.id(), line.row);
        }
        table.hash = engine::digest::md5(engine::json::encode(table.rows));
    }
}

Value Tables::cell(std::string_view table, std::int64_t id, std::string_view column) const {
    return rows(table)[std::to_string(id)][column];
}

ValueMap Tables::rows(std::string_view table) const {
    const auto found = _tables.find(table);
    return found == _tables.end() ? ValueMap() : found->second.rows;
}

Value Tables::setting(std::string_view name) const {
    for (const auto [id, row] : rows("settings"))
        if (row["name"].text() == name)
            return row["value"];
    return {};
}

} // namespace gameserver
