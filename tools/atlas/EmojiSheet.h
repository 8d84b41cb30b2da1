#pragma once

#include "tools/atlas/Picture.h"

namespace atlas {

// The pictures that a list such as "sprites/EmojiSheet/emoji.glyphs" asks for, taken from a colour font. The list has
// code points in hexadecimal digits, and remarks after a "#"; each picture is named "FOLDER/1f600". Throws for one that
// the font lacks.
std::vector<Picture> emojiPictures(const std::filesystem::path &list, const std::string &folder,
                                   const std::filesystem::path &font, const std::filesystem::path &drawn);

} // namespace atlas
