#pragma once

#include <cstdint>

namespace engine {
class Folder;
}

// The number in the file "version" beside the game tables. A game with a lower one than its server can't show what
// the server would send.
std::int64_t tablesVersion(const engine::Folder &gameTables);
