#pragma once

#include <string>
#include <string_view>

namespace engine {

struct PictureHeader;

// A file of a few kilobytes can keep the library for pictures busy for a minute, however few pixels it has: with packed
// remarks, with data behind the last pixel, or with thousands of passes over the whole picture. These two hold the
// effort down to what the pixels take.

// The same picture without remarks, colour profiles and the like. Throws std::runtime_error when it has more data than
// its pixels can need.
std::string barePng(std::string_view file, const PictureHeader &header);
// Throws std::runtime_error for more passes than any honest file makes.
void requireFewPasses(std::string_view jpeg);

} // namespace engine
