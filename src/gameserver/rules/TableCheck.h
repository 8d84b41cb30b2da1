#pragma once

#include "gameserver/rules/TableFile.h"

#include <string_view>

namespace gameserver {

// Throws std::runtime_error with the file and line when the row has a price, reward or condition that the server
// doesn't understand. It knows them by the names of their columns, and among the settings by the setting's name.
void checkRow(std::string_view table, const TableFile::Line &line);

} // namespace gameserver
