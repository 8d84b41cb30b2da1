/*
 * Reads the version from the first cell of the first line; a missing file, or a cell that is no
 * integer, counts as 0.
 */
#include "contract/TablesVersion.h"

#include "engine/device/Folder.h"
#include "engine/value/Convert.h"
#include "engine/value/TabSeparated.h"

std::int64_t tablesVersion(const engine::Folder &gameTables) {
    const auto lines = engine::tsv::read(gameTables.read("version").value_or(""));
    return lines.empty() ? 0 : engine::convert::parseInteger(lines.front().cells.front()).value_or(0);
}
