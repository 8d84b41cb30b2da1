#pragma once

#include <string>
#include <string_view>

namespace gameserver {

// What a player wrote, as others may see it: no longer than a letter, within its own lines, and without the mark-up
// with which texts are drawn. No game reads it as a text object or a lookup cell.
std::string plainText(std::string_view text);
// The same with "<" left in, as in "<3": letters are drawn without mark-up.
std::string letterText(std::string_view text);

// Cut to that length, with spaces for line breaks and other control characters.
std::string oneLine(std::string_view text, std::size_t longest);

} // namespace gameserver
