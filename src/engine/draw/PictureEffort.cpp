#include "engine/draw/PictureEffort.h"

#include "engine/draw/PictureHeader.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <zlib.h>

namespace engine {

namespace {

// Unpacks no more than it takes to know.
bool unpacksBeyond(std::size_t most, std::string_view packed) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK)
        throw std::bad_alloc();
    stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(packed.data()));
    stream.avail_in = uInt(packed.size());
    std::array<Bytef, 1 << 16> block;
    int state = Z_OK;
    while (state == Z_OK && stream.total_out <= most) {
        stream.next_out = block.data();
        stream.avail_out = uInt(block.size());
        state = inflate(&stream, Z_NO_FLUSH);
    }
    inflateEnd(&stream);
    return stream.total_out > most;
}

} // namespace

// After its first eight bytes a PNG file is a chain of chunks: a length, a name, the content and a checksum.
std::string barePng(std::string_view file, const PictureHeader &header) {
    constexpr std::string_view needed[] = {"IHDR", "PLTE", "tRNS", "IDAT", "IEND"};
    constexpr std::size_t signature = 8, frame = 12;
    std::string bare(file.substr(0, signature)), packed;
    for (std::string_view rest = file.substr(bare.size()); rest.size() >= frame;) {
        std::size_t length = 0;
        for (const char byte : rest.substr(0, 4))
            length = length << 8 | std::uint8_t(byte);
        if (length > rest.size() - frame)
            break;
        const std::string_view name = rest.substr(4, 4);
        if (std::ranges::find(needed, name) != std::end(needed))
            bare += rest.substr(0, frame + length);
        if (name == "IDAT")
            packed += rest.substr(8, length);
        rest.remove_prefix(frame + length);
    }
    // Eight bytes for the largest kind of pixel, and one before each row.
    if (unpacksBeyond(8 * std::size_t(header.width + 1) * std::size_t(header.height + 1), packed))
        throw std::runtime_error("it has more data than pixels");
    return bare;
}

void requireFewPasses(std::string_view jpeg) {
    constexpr std::string_view beginsPass = "\xFF\xDA";
    constexpr int most = 25; // usual are one to ten, and one or two for a small preview
    int passes = 0;
    for (std::size_t at = jpeg.find(beginsPass); at != jpeg.npos; at = jpeg.find(beginsPass, at + 2))
        if (++passes > most)
            throw std::runtime_error("it has too many passes");
}

} // namespace engine
