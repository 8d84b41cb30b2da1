/*
 * Measures, cuts, converts and compares UTF-8 texts, mostly through ICU. What shortens or divides
 * a text returns views into the caller's bytes, which must outlive them. `cut` and `characters`
 * share one walk, which takes printable ASCII byte by byte and asks a break iterator about the
 * rest. That iterator and the collator in `compare` are kept between calls without a lock, so
 * calls belong on one thread.
 */
#include "engine/value/Unicode.h"

#include <algorithm>
#include <unicode/brkiter.h>
#include <unicode/bytestream.h>
#include <unicode/casemap.h>
#include <unicode/coll.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

namespace engine::unicode {

namespace {

icu::StringPiece piece(std::string_view text) {
    return {text.data(), std::int32_t(text.size())};
}

// The one iterator remembers its text and place, so a function given to `eachCharacter` must not
// start another walk.
icu::BreakIterator &characterBreaks() {
    static const std::unique_ptr<icu::BreakIterator> breaks = [] {
        UErrorCode error = U_ZERO_ERROR;
        return std::unique_ptr<icu::BreakIterator>(
            icu::BreakIterator::createCharacterInstance(icu::Locale::getRoot(), error));
    }();
    return *breaks;
}

// Printable ASCII: each byte is a character.
bool isSimple(std::string_view text) {
    // Control characters are left out because a carriage return with its line feed is one
    // character of two bytes, which a walk by bytes would split.
    return std::ranges::all_of(text, [](char byte) { return byte >= ' ' && byte <= '~'; });
}

// Calls the function with each character until it says no.
template <class Function> void eachCharacter(std::string_view text, Function &&function) {
    if (isSimple(text)) {
        for (std::size_t at = 0; at < text.size(); ++at)
            if (!function(text.substr(at, 1)))
                break;
        return;
    }
    UErrorCode error = U_ZERO_ERROR;
    // The text is read as UTF-8 without conversion, so breaks are byte offsets that fit `substr`:
    // an "e" with a combining accent, 3 bytes, gives 0 and 3.
    UText *source = utext_openUTF8(nullptr, text.data(), std::int64_t(text.size()), &error);
    icu::BreakIterator &breaks = characterBreaks();
    breaks.setText(source, error);
    std::int32_t begin = breaks.first();
    for (std::int32_t end = breaks.next(); end != icu::BreakIterator::DONE; begin = end, end = breaks.next())
        if (!function(text.substr(std::size_t(begin), std::size_t(end - begin))))
            break;
    utext_close(source);
}

} // namespace

std::size_t length(std::string_view text) {
    std::size_t units = 0;
    // Continuation bytes count 0, lead bytes 1, and those from 0xF0 one more: "é" (C3 A9) is 1, a
    // four-byte emoji 2.
    for (const char byte : text)
        units += ((byte & 0xC0) != 0x80) + (std::uint8_t(byte) >= 0xF0);
    return units;
}

std::string_view trimmed(std::string_view text) {
    std::size_t begin = 0, end = 0;
    for (std::int32_t next = 0; next < std::int32_t(text.size());) {
        const std::int32_t start = next;
        UChar32 character;
        U8_NEXT(text.data(), next, std::int32_t(text.size()), character);
        if (u_isUWhiteSpace(character))
            continue;
        // Until something other than white space is met, `end` stays 0, so `begin` is set once;
        // white space alone gives an empty view.
        if (end == 0)
            begin = std::size_t(start);
        end = std::size_t(next);
    }
    return text.substr(begin, end - begin);
}

std::string_view cut(std::string_view text, std::size_t longest) {
    if (text.size() <= longest || length(text) <= longest)
        return text;
    std::size_t units = 0;
    std::size_t bytes = 0;
    eachCharacter(text, [&](std::string_view character) {
        units += length(character);
        // A character that passes the limit raises `units` but not `bytes`, and ends the walk:
        // "ab" and an emoji, cut to 3, count 1, 2, 4 and leave "ab".
        if (units <= longest)
            bytes += character.size();
        return units < longest;
    });
    return text.substr(0, bytes);
}

std::vector<std::string_view> characters(std::string_view text) {
    std::vector<std::string_view> all;
    eachCharacter(text, [&](std::string_view character) {
        all.push_back(character);
        return true;
    });
    return all;
}

std::string isolated(std::string_view text) {
    for (std::int32_t at = 0; at < std::int32_t(text.size());) {
        UChar32 character;
        U8_NEXT(text.data(), at, std::int32_t(text.size()), character);
        // No character below 0x590 is written from right to left, which spares Latin text the
        // lookup. Malformed bytes come out negative and go the same way.
        const UCharDirection direction = character < 0x590 ? U_LEFT_TO_RIGHT : u_charDirection(character);
        if (direction == U_RIGHT_TO_LEFT || direction == U_RIGHT_TO_LEFT_ARABIC)
            return "\u2068" + std::string(text) + "\u2069";
    }
    return std::string(text);
}

std::string upper(std::string_view text) {
    std::string result;
    icu::StringByteSink<std::string> sink(&result);
    UErrorCode error = U_ZERO_ERROR;
    icu::CaseMap::utf8ToUpper("", 0, piece(text), sink, nullptr, error);
    return result;
}

std::string lower(std::string_view text) {
    std::string result;
    icu::StringByteSink<std::string> sink(&result);
    UErrorCode error = U_ZERO_ERROR;
    icu::CaseMap::utf8ToLower("", 0, piece(text), sink, nullptr, error);
    return result;
}

std::string upperFirst(std::string_view text) {
    std::size_t first = 0;
    UChar32 character = 0;
    // U8_NEXT reads a byte before it looks at the length, hence the guard. It leaves `first`
    // behind the whole character, so "élan" is split after 2 bytes.
    if (!text.empty())
        U8_NEXT(text.data(), first, text.size(), character);
    return upper(text.substr(0, first)) + std::string(text.substr(first));
}

std::string lowerAscii(std::string_view text) {
    std::string result(text);
    for (char &letter : result)
        letter = letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter;
    return result;
}

// Full case folding goes further than `lower`: "Straße" and "STRASSE" both become "strasse".
std::string fold(std::string_view text) {
    std::string result;
    icu::StringByteSink<std::string> sink(&result);
    UErrorCode error = U_ZERO_ERROR;
    icu::CaseMap::utf8Fold(0, piece(text), sink, nullptr, error);
    return result;
}

std::string clean(std::string_view text) {
    std::string result;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t begin = at;
        UChar32 character = 0;
        U8_NEXT(text.data(), at, text.size(), character);
        // Malformed bytes give a negative number, but `at` has moved past them, so the loop goes
        // on behind them.
        if (character >= 0)
            result += text.substr(begin, at - begin);
    }
    return result;
}

int compare(std::string_view left, std::string_view right, std::string_view language) {
    // A list is sorted in one language, so the newest collator is nearly always the right one.
    static std::string current;
    static std::unique_ptr<icu::Collator> collator;
    UErrorCode error = U_ZERO_ERROR;
    if (!collator || current != language) {
        current = language;
        collator.reset(icu::Collator::createInstance(icu::Locale(current.c_str()), error));
    }
    // If ICU made no collator, the bytes decide the order, and the next call tries to make one
    // again.
    return collator ? collator->compareUTF8(piece(left), piece(right), error) : left.compare(right);
}

} // namespace engine::unicode
