#include "engine/value/Gzip.h"

#include <zlib.h>

namespace engine::gzip {

namespace {

// Tells zlib to write and expect the header of a gzip file.
constexpr int window = MAX_WBITS + 16;
constexpr int usualMemory = 8;

Bytef *bytesOf(std::string_view text) {
    return reinterpret_cast<Bytef *>(const_cast<char *>(text.data()));
}

} // namespace

std::string compress(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, window, usualMemory, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    std::string data(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = bytesOf(bytes);
    stream.avail_in = uInt(bytes.size());
    stream.next_out = bytesOf(data);
    stream.avail_out = uInt(data.size());
    deflate(&stream, Z_FINISH);
    data.resize(stream.total_out);
    deflateEnd(&stream);
    return data;
}

std::optional<std::string> decompress(std::string_view data, std::size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, window) != Z_OK)
        throw std::bad_alloc();
    stream.next_in = bytesOf(data);
    stream.avail_in = uInt(data.size());
    std::string bytes;
    int state = Z_OK;
    while (state == Z_OK && bytes.size() <= limit) {
        char block[16 * 1024];
        stream.next_out = reinterpret_cast<Bytef *>(block);
        stream.avail_out = sizeof block;
        state = inflate(&stream, Z_NO_FLUSH);
        bytes.append(block, sizeof block - stream.avail_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || bytes.size() > limit)
        return {};
    return bytes;
}

} // namespace engine::gzip
