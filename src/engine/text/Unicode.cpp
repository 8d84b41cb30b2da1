#include "engine/text/Unicode.h"

#include <unicode/ubrk.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace engine::unicode {

void widen(std::string_view text, std::u16string &out) {
    const auto *const bytes = reinterpret_cast<const std::uint8_t *>(text.data());
    const std::int32_t size = std::int32_t(text.size());
    for (std::int32_t at = 0; at < size;) {
        UChar32 character;
        U8_NEXT_OR_FFFD(bytes, at, size, character);
        if (U_IS_BMP(character)) {
            out += char16_t(character);
        } else {
            out += char16_t(U16_LEAD(character));
            out += char16_t(U16_TRAIL(character));
        }
    }
}

std::u16string widen(std::string_view text) {
    std::u16string wide;
    wide.reserve(text.size());
    widen(text, wide);
    return wide;
}

std::string narrow(std::u16string_view text) {
    std::string narrowed;
    narrowed.reserve(text.size());
    for (std::size_t at = 0; at < text.size();) {
        UChar32 character;
        U16_NEXT_OR_FFFD(text.data(), at, text.size(), character);
        std::uint8_t bytes[4];
        std::int32_t count = 0;
        U8_APPEND_UNSAFE(bytes, count, character);
        narrowed.append(reinterpret_cast<const char *>(bytes), std::size_t(count));
    }
    return narrowed;
}

std::size_t length(std::string_view text) {
    const auto *const bytes = reinterpret_cast<const std::uint8_t *>(text.data());
    const std::int32_t size = std::int32_t(text.size());
    std::size_t units = 0;
    for (std::int32_t at = 0; at < size;) {
        UChar32 character;
        U8_NEXT_OR_FFFD(bytes, at, size, character);
        units += std::size_t(U16_LENGTH(character));
    }
    return units;
}

std::string cut(std::string_view text, std::size_t units) {
    if (text.size() <= units) // no text has more units than bytes
        return std::string(text);
    const std::u16string wide = widen(text);
    if (wide.size() <= units)
        return std::string(text);
    std::vector<std::uint32_t> starts;
    characters(wide, starts);
    const auto beyond = std::upper_bound(starts.begin(), starts.end(), units);
    return narrow(std::u16string_view(wide).substr(0, *(beyond - 1)));
}

void characters(std::u16string_view text, std::vector<std::uint32_t> &starts) {
    starts.clear();
    // Below the combining marks every unit is a character of its own, except that a line may end with two.
    const auto isPlain = [](char16_t unit) { return unit < 0x300 && unit != '\r'; };
    if (std::all_of(text.begin(), text.end(), isPlain)) {
        for (std::uint32_t at = 0; at < text.size(); ++at)
            starts.push_back(at);
        return;
    }
    UErrorCode error = U_ZERO_ERROR;
    static UBreakIterator *const iterator = ubrk_open(UBRK_CHARACTER, "", nullptr, 0, &error);
    error = U_ZERO_ERROR;
    ubrk_setText(iterator, text.data(), std::int32_t(text.size()), &error);
    for (std::int32_t at = ubrk_first(iterator); at != UBRK_DONE && at < std::int32_t(text.size());
         at = ubrk_next(iterator))
        starts.push_back(std::uint32_t(at));
}

} // namespace engine::unicode
