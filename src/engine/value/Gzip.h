#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine::gzip {

std::string compress(std::string_view bytes);

// Packs texts of which many begin alike. What they share is packed only once.
class Beginning {
public:
    explicit Beginning(std::string text);

    const std::string &text() const { return _text; }
    // The file of a text that begins so and goes on like that.
    std::string compressWith(std::string_view rest) const;

private:
    friend std::string compress(std::string_view bytes);
    struct Stream;

    std::string _text;
    std::string _data;
    std::shared_ptr<Stream> _stream;
};

// Nothing when the data is damaged or would take more than `limit` bytes: a few kilobytes can unpack to gigabytes.
std::optional<std::string> decompress(std::string_view data, std::size_t limit);

} // namespace engine::gzip
