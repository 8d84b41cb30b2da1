#pragma once

#include <memory>
#include <string_view>

namespace gameserver {

class GameServer;

// The game on one device: its server lives in the game's own process, with the players among the game's own files.
// It serves without being kept; null if it can't start.
std::shared_ptr<GameServer> servePlayersOfThisDevice(std::string_view host);

} // namespace gameserver
