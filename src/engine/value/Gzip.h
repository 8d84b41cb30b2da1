#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine::gzip {

std::string compress(std::string_view bytes);

// Nothing when the data is damaged or would take more than `limit` bytes: a few kilobytes can unpack to gigabytes.
std::optional<std::string> decompress(std::string_view data, std::size_t limit);

} // namespace engine::gzip
