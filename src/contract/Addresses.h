#pragma once

#include <string>
#include <string_view>

// Addresses that the game and its server both know.
namespace Addresses {

inline constexpr const char *GameServer = "play.pellwick.example"; // unless a game is told another one

// What a player without a picture has for one. Every game takes it from the server on which it is played.
std::string defaultPicture();
// Whether a player's "image" is one that the game server keeps. It leaves out its own address, which it doesn't know.
bool isServersPicture(std::string_view image);

} // namespace Addresses
