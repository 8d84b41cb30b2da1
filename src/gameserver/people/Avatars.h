#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace gameserver {

class Command;
class Rows;
class Tables;

// The pictures that players upload, one each. Every upload gets a new address, so that no game shows the old picture.
namespace avatars {

// Makes its middle square the player's picture. Refuses what is no PNG within the limits.
void keep(const Command &command, std::string_view png);
// The file that a request's path names; nothing when it names none.
std::optional<std::string> file(Rows &rows, std::string_view path);
// Whether that may be a player's "image". The games of others fetch it, and whoever had it elsewhere than on this
// server or with a social network would learn from where they play.
bool isHarmless(const Tables &tables, std::string_view image);

} // namespace avatars
} // namespace gameserver
