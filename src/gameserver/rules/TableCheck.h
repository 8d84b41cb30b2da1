#pragma once

#include "gameserver/rules/TableFile.h"

#include <map>
#include <string_view>

namespace gameserver {

// Adds what the server couldn't use in a row: a price, reward or condition that it doesn't understand, a date, a
// level's layout. It knows prices and conditions by the names of their columns, and among the settings by the setting's
// name.
void checkRow(std::string_view table, const TableFile::Line &line, Mistakes &mistakes);

// Adds a layout that can't be read, and an approved level that can't be won. The server takes the shipped ones on
// trust: to read them all would hold up its start.
void checkLevel(const TableFile::Line &line, Mistakes &mistakes);

// Adds the rows of "calendar" without a type in "events".
void checkCalendar(const std::map<std::string, std::vector<TableFile::Line>> &tables, Mistakes &mistakes);

} // namespace gameserver
