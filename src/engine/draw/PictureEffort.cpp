#include "engine/draw/PictureEffort.h"

#include "engine/draw/PictureHeader.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <vector>
#include <zlib.h>

namespace engine {

namespace {

// Unpacks no more than it takes to know.
bool unpacksBeyond(std::size_t most, const std::vector<std::string_view> &parts) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK)
        throw std::bad_alloc();
    std::array<Bytef, 1 << 16> block;
    int state = Z_BUF_ERROR; // wants the next part
    for (auto part = parts.begin(); part != parts.end() && state == Z_BUF_ERROR; ++part) {
        stream.next_in = reinterpret_cast<Bytef *>(const_cast<char *>(part->data()));
        stream.avail_in = uInt(part->size());
        do {
            stream.next_out = block.data();
            stream.avail_out = uInt(block.size());
            state = inflate(&stream, Z_NO_FLUSH);
        } while (state == Z_OK && stream.total_out <= most);
    }
    inflateEnd(&stream);
    return stream.total_out > most;
}

} // namespace

// After its first eight bytes a PNG file is a chain of chunks: a length, a name, the content and a checksum.
std::string barePng(std::string_view file, const PictureHeader &header) {
    constexpr std::string_view needed[] = {"IHDR", "PLTE", "tRNS", "IDAT", "IEND"};
    constexpr std::size_t signature = 8, frame = 12;
    std::vector<std::string_view> packed;
    std::string bare(file.substr(0, signature));
    bare.reserve(file.size());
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
            packed.push_back(rest.substr(8, length));
        rest.remove_prefix(frame + length);
    }
    // Eight bytes for the largest kind of pixel, and one before each row.
    if (unpacksBeyond(8 * std::size_t(header.width + 1) * std::size_t(header.height + 1), packed))
        throw std::runtime_error("it has more data than pixels");
    return bare;
}

// A JPEG file is a chain of segments: 0xFF, a kind, and mostly a length. The pixels of a pass stand between them. What
// follows the end is no part of the picture: phones put a short film there.
void requireFewPasses(std::string_view jpeg) {
    constexpr int end = 0xD9, beginsPass = 0xDA;
    constexpr int most = 25; // usual are one to ten
    int passes = 0;
    for (std::size_t at = jpeg.find('\xFF'); at < jpeg.size() - 1; at = jpeg.find('\xFF', at)) {
        const int kind = std::uint8_t(jpeg[at + 1]);
        if (kind == end)
            return;
        if (kind == beginsPass && ++passes > most)
            throw std::runtime_error("it has too many passes");
        const bool hasLength = kind >= 0xC0 && kind < 0xFF && (kind < 0xD0 || kind > 0xD8);
        const std::string_view length = hasLength ? jpeg.substr(at + 2, 2) : "";
        at += kind == 0xFF ? 1 : 2; // 0xFF only fills
        if (length.size() == 2)
            at += std::max(2, std::uint8_t(length[0]) << 8 | std::uint8_t(length[1]));
    }
}

} // namespace engine
