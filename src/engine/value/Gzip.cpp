#include "engine/value/Gzip.h"

#include <zlib.h>

namespace engine::gzip {

namespace {

// Tells zlib to write and expect the header of a gzip file.
constexpr int window = MAX_WBITS + 16;
constexpr int usualMemory = 8;
constexpr int level = 5; // the next one takes up to five times as long, and saves a twentieth

Bytef *bytesOf(std::string_view text) {
    return reinterpret_cast<Bytef *>(const_cast<char *>(text.data()));
}

} // namespace

struct Beginning::Stream : z_stream {
    Stream() : z_stream{} {
        if (deflateInit2(this, level, Z_DEFLATED, window, usualMemory, Z_DEFAULT_STRATEGY) != Z_OK)
            throw std::bad_alloc();
    }
    Stream(Stream &other) : z_stream{} {
        if (deflateCopy(this, &other) != Z_OK)
            throw std::bad_alloc();
    }
    ~Stream() { deflateEnd(this); }

    std::string pack(std::string_view bytes, int flush) {
        constexpr std::size_t marks = 64; // the end of a block and of the file
        std::string data(deflateBound(this, uLong(bytes.size())) + marks, '\0');
        next_in = bytesOf(bytes);
        avail_in = uInt(bytes.size());
        next_out = bytesOf(data);
        avail_out = uInt(data.size());
        deflate(this, flush);
        data.resize(data.size() - avail_out);
        return data;
    }
};

Beginning::Beginning(std::string text) : _text(std::move(text)), _stream(std::make_shared<Stream>()) {
    _data = _stream->pack(_text, Z_SYNC_FLUSH);
}

std::string Beginning::compressWith(std::string_view rest) const {
    return _data + Stream(*_stream).pack(rest, Z_FINISH);
}

std::string compress(std::string_view bytes) {
    return Beginning::Stream().pack(bytes, Z_FINISH);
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
