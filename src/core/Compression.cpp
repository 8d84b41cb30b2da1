#include "core/Compression.h"

#include "engine/value/Digest.h"
#include "engine/value/Gzip.h"

using namespace engine;

std::string Helpers::CompressString(std::string_view value) {
    // The server takes the bytes for characters and reads them as UTF-8.
    std::string characters;
    for (const unsigned char byte : gzip::compress(value)) {
        if (byte >= 0x80)
            characters += char(0xc0 | byte >> 6);
        characters += char(byte < 0x80 ? byte : 0x80 | (byte & 0x3f));
    }
    return digest::base64Encode(characters);
}
