#include "engine/draw/PictureHeader.h"

#include <algorithm>
#include <string>

namespace engine {

namespace {

// The highest byte comes first.
std::int64_t numberAt(std::string_view file, std::size_t at, std::size_t bytes) {
    std::int64_t number = 0;
    for (const char byte : file.substr(at, bytes))
        number = number << 8 | std::uint8_t(byte);
    return number;
}

std::optional<PictureHeader> readPng(std::string_view file) {
    if (file.size() < 24 || file.substr(12, 4) != "IHDR")
        return std::nullopt;
    return PictureHeader{true, numberAt(file, 16, 4), numberAt(file, 20, 4)};
}

// EXIF data is a TIFF file: its byte order, where its directory is, and there a count and entries of 12 bytes.
int readOrientation(std::string_view tiff) {
    constexpr std::size_t orientationTag = 0x112;
    const auto number = [&](std::size_t at, std::size_t bytes) {
        std::string digits(at + bytes <= tiff.size() ? tiff.substr(at, bytes) : "");
        if (tiff.starts_with("II"))
            std::ranges::reverse(digits);
        return std::size_t(numberAt(digits, 0, bytes));
    };
    const std::size_t directory = number(4, 4);
    const std::size_t end = std::min(tiff.size(), directory + 2 + 12 * number(directory, 2));
    for (std::size_t entry = directory + 2; entry < end; entry += 12)
        if (const std::size_t value = number(entry + 8, 2); number(entry, 2) == orientationTag)
            return value >= 1 && value <= 8 ? int(value) : 1;
    return 1;
}

// A JPEG file is a chain of segments: 0xFF, a kind, a length. The size stands in the one that begins the frame.
std::optional<PictureHeader> readJpeg(std::string_view file) {
    constexpr std::string_view exif("Exif\0\0", 6);
    int orientation = 1;
    for (std::size_t at = 2; at + 9 <= file.size() && file[at] == '\xFF';) {
        const std::int64_t kind = numberAt(file, at + 1, 1);
        const bool beginsFrame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
        const bool comesAfterFrame = kind < 0xC0 || (kind >= 0xD0 && kind <= 0xDA);
        if (beginsFrame)
            return PictureHeader{false, numberAt(file, at + 7, 2), numberAt(file, at + 5, 2), orientation};
        if (comesAfterFrame)
            break;
        const auto length = std::size_t(numberAt(file, at + 2, 2));
        if (const auto content = file.substr(at + 4, length); kind == 0xE1 && content.starts_with(exif))
            orientation = readOrientation(content.substr(exif.size()));
        at += kind == 0xFF ? 1 : 2 + length; // 0xFF only fills
    }
    return std::nullopt;
}

} // namespace

std::optional<PictureHeader> PictureHeader::read(std::string_view file) {
    if (file.starts_with("\x89PNG\r\n\x1A\n"))
        return readPng(file);
    return file.starts_with("\xFF\xD8") ? readJpeg(file) : std::nullopt;
}

} // namespace engine
