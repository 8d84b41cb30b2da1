/*
 * Reads a colour from text: first the word for transparent, then the palette's names, then
 * hexadecimal digits. Whatever fits none of these gives no value.
 */
#include "engine/draw/Colour.h"

#include <charconv>
#include <utility>

namespace engine {

namespace {
// Red, green and blue from the highest byte down, all opaque. Names must match exactly, capitals
// included.
constexpr std::pair<std::string_view, std::uint32_t> palette[] = {
    {"white", 0xFFFFFF},     {"black", 0x000000},       {"ink", 0x3B2416},       {"cream", 0xFFF8EA},
    {"parchment", 0xFFF3DC}, {"edge", 0xE8CFA6},        {"woodLight", 0xA8693D}, {"wood", 0x7A4A2B},
    {"woodDark", 0x4E2E1B},  {"green", 0x5BB450},       {"blue", 0x3A8FB7},      {"red", 0xD1495B},
    {"gold", 0xF2B134},      {"sunsetLight", 0xF7B267}, {"sunset", 0xF4845F},    {"dusk", 0x6D597A},
    {"suitRed", 0xD1332E},   {"suitBlack", 0x2B2B33},
};
} // namespace

std::optional<Colour> Colour::parse(std::string_view text) {
    if (text == "transparent")
        return transparent;
    for (const auto &[name, rgb] : palette)
        if (name == text)
            return Colour::rgb(rgb);
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9))
        return std::nullopt;
    std::uint32_t number = 0;
    const auto [end, error] = std::from_chars(text.data() + 1, text.data() + text.size(), number, 16);
    // Reading stops at the first character that isn't a digit, so "#12G456" ends early and is
    // refused. Eight digits just fill the 32 bits.
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    // "#FF000080" splits into FF0000 and 80, which is 128 / 255, about 0.5 opacity.
    return text.size() == 7 ? rgb(number) : rgb(number >> 8, float(number & 255) / 255);
}

} // namespace engine
