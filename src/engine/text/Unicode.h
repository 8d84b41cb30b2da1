#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Texts are UTF-8; their lengths and limits count 16-bit units, so that an emoji counts 2. Broken bytes read as U+FFFD.
namespace engine::unicode {

std::u16string widen(std::string_view text);
void widen(std::string_view text, std::u16string &out); // appends
std::string narrow(std::u16string_view text);

// In 16-bit units.
std::size_t length(std::string_view text);
// The longest beginning of at most that many units that goes through no character.
std::string cut(std::string_view text, std::size_t units);

// Where each character as a reader perceives it begins: a letter with its accents, a flag, a family.
void characters(std::u16string_view text, std::vector<std::uint32_t> &starts);

} // namespace engine::unicode
