#pragma once

#include <memory>
#include <string_view>

namespace gameserver {

class GameServer;

// The game on one device: its server lives in the game's own process, with the players among the game's own files.
// It serves without being kept; null if it can't start.
std::shared_ptr<GameServer> servePlayersOfThisDevice(std::string_view host);

// Lets the player of this device use the level editor and the other tools of the staff from now on, or no longer.
void setOwnPlayerStaff(GameServer &server, bool isStaff);

} // namespace gameserver
