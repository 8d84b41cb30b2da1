/*
 * Loads the game's data from one folder: two JSON files, then the public and the private tables,
 * whose rows are checked as soon as each table is read. One reader serves both groups, so the
 * items are loaded once for them, and all that is found wrong ends up in the same list.
 */
#include "gameserver/rules/TableSources.h"

#include "contract/TablesVersion.h"
#include "engine/value/Json.h"
#include "gameserver/rules/TableCheck.h"

#include <filesystem>
#include <set>

namespace gameserver {

using engine::Value;
using engine::ValueMap;

namespace {

ValueMap readMap(const engine::Folder &folder, std::string_view file, Mistakes &mistakes) {
    std::string error;
    const Value value = engine::json::decode(folder.read(file).value_or(""), &error);
    // A file that can't be read counts as empty text, so it is reported here too.
    if (!value.isMap())
        mistakes.add(folder.path(file), error.empty() ? "not a JSON object" : error);
    return value.map();
}

// Each is a file or a folder.
std::set<std::string> tablesIn(const std::string &place) {
    // A file "missions.tsv" and a folder "missions" are one table, which the reader joins, so the
    // name may come up only once.
    std::set<std::string> names;
    std::error_code noFolder;
    for (const auto &entry : std::filesystem::directory_iterator(place, noFolder))
        if (entry.is_directory() || entry.path().extension() == ".tsv")
            names.insert(entry.path().stem());
    return names;
}

std::map<std::string, TableSources::Lines> readTables(const TableFile &reader, const engine::Folder &folder,
                                                      const std::string &place, Mistakes &mistakes) {
    std::map<std::string, TableSources::Lines> tables;
    for (const std::string &name : tablesIn(folder.path(place))) {
        tables[name] = reader.read(place + "/" + name);
        for (const TableFile::Line &line : tables[name])
            checkRow(name, line, mistakes);
    }
    return tables;
}

} // namespace

// The initializers already add to the mistakes, so that member must be declared before "objects"
// and "newPlayer".
TableSources::TableSources(const engine::Folder &folder, std::string_view chatAddress)
    : version(tablesVersion(folder)),
      objects(readMap(folder, "objects.json", mistakes)),
      newPlayer(readMap(folder, "newPlayer.json", mistakes)) {
    const TableFile reader(folder, chatAddress, mistakes);
    tables = readTables(reader, folder, "tables", mistakes);
    privateTables = readTables(reader, folder, "private", mistakes);
    // Has to wait until the public tables are complete, as it compares two of them.
    checkCalendar(tables, mistakes);
}

} // namespace gameserver
