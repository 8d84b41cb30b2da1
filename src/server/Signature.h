#pragma once

#include <string>
#include <utility>
#include <vector>

// The checksum that every form to the game server carries. It finds forms that were damaged or put together by hand;
// what a player may do is decided by the server from its own data alone.
namespace Signature {

// The server must know the same two texts.
inline constexpr const char *prefix = "sunset";
inline constexpr const char *suffix = "ranch";

// Of all fields but "sig", whatever their order.
std::string of(const std::vector<std::pair<std::string, std::string>> &fields, const std::string &before = prefix,
               const std::string &after = suffix);

} // namespace Signature
