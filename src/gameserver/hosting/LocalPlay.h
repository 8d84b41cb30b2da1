#pragma once

#include <string_view>

namespace gameserver {

// The game on one device: its server lives in the game's own process, with the players among the game's own files.
void servePlayersOfThisDevice(std::string_view host);

} // namespace gameserver
