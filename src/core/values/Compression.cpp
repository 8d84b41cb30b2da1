/*
 * Packs a text with gzip, widens the bytes to UTF-8 and encodes them as Base64; DecompressString
 * undoes the three steps in reverse order.
 */
#include "core/values/Compression.h"

#include "core/values/Conversion.h"
#include "engine/value/Gzip.h"

using namespace engine;

// More than any player's rows take.
static constexpr std::size_t longestText = 64 * 1024 * 1024;

std::string Helpers::CompressString(std::string_view value) {
    // The server takes the bytes for characters and reads them as UTF-8.
    std::string characters;
    for (const unsigned char byte : gzip::compress(value)) {
        // Bytes from 0x80 up become two: 0x8B turns into 0xC2 0x8B.
        if (byte >= 0x80)
            characters += char(0xc0 | byte >> 6);
        characters += char(byte < 0x80 ? byte : 0x80 | (byte & 0x3f));
    }
    return Base64Encode(characters);
}

std::string Helpers::DecompressString(std::string_view data) {
    const std::string characters = Base64Decode(data);
    std::string bytes;
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto first = static_cast<unsigned char>(characters[i]);
        // A high byte at the very end has no partner and is taken as it is, so that nothing is
        // read past the end.
        const bool isWhole = first < 0x80 || i + 1 == characters.size();
        // The cast keeps the low 8 bits: 0xC2 0x8B gives 0x308B and so 0x8B again.
        bytes += isWhole ? char(first) : char(first << 6 | (characters[++i] & 0x3f));
    }
    auto text = gzip::decompress(bytes, longestText);
    // The same exception as from Base64Decode, so callers have one kind to catch for both steps.
    if (!text)
        throw convert::Failure("this is no compressed text");
    return *std::move(text);
}
