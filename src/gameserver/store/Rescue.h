#pragma once

#include "gameserver/store/Database.h"

#include <string>

// What can still be done for a players' file that is damaged, or can't be opened as usual.
namespace gameserver::rescue {

// Touches neither the file nor its log of changes. Null when the file can't be read at all.
Database::File openToRead(const std::string &path);

// A read that fails is no damage: that is only what is still wrong a moment later.
bool isDamaged(const std::string &path);

// Whoever had to wait for a file may have it still after another window has put a new one in its place.
bool isReplaced(sqlite3 *file);

// A damaged file makes way for a new one with all that could be read of it, and is kept beside that. Should the process
// end meanwhile, the next start does the rest. Null, unless the disk has no room for the new file: then everything
// stays as it was, and the answer is what could be read, in memory. A file that another window has open stays too.
Database::File replaceDamaged(const std::string &path);

// The rows of each table up to the damage, from both ends, in memory. If some of the players' own got lost, there is a
// table "lost_rows" too.
Database::File copyOf(sqlite3 *damaged);

} // namespace gameserver::rescue
