#include "gameserver/rules/Tables.h"

#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Json.h"
#include "gameserver/rules/TableSources.h"

namespace gameserver {

using engine::Value;
using engine::ValueMap;

namespace {

ValueMap rowsOf(const TableSources::Lines &lines) {
    ValueMap rows;
    for (const TableFile::Line &line : lines)
        rows.set(line.id(), line.row);
    return rows;
}

std::string hashOf(const ValueMap &rows) {
    return engine::digest::md5(engine::json::encode(rows));
}

} // namespace

Tables::Tables(const engine::Folder &folder, std::string_view chatAddress)
    : Tables(TableSources(folder, chatAddress)) {}

Tables::Tables(const TableSources &sources)
    : _version(sources.version), _objects(sources.objects), _newPlayer(sources.newPlayer) {
    sources.mistakes.throwIfAny();
    for (const auto &[name, lines] : sources.tables) {
        const ValueMap rows = rowsOf(lines);
        _tables.emplace(name, Table{rows, hashOf(rows)});
    }
    for (const auto &[name, lines] : sources.privateTables)
        _private.set(name, rowsOf(lines));
}

std::string Tables::hashOfAll() const {
    std::string hashes;
    for (const auto &[name, table] : _tables)
        hashes += name + " " + table.hash + "\n";
    return engine::digest::md5(hashes);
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
