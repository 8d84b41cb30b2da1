#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

// What a PNG or JPEG file says of itself. A few kilobytes can unpack into gigabytes, so this is looked at first.
struct PictureHeader {
    // Nothing for any other kind of file.
    static std::optional<PictureHeader> read(std::string_view file);

    bool isPng = false;
    std::int64_t width = 0;
    std::int64_t height = 0;
    // How a camera was held, as EXIF counts it from 1 to 8. With 1 the pixels are stored upright.
    int orientation = 1;
};

} // namespace engine
