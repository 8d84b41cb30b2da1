#pragma once

#include <optional>
#include <string>
#include <string_view>

// Digests of bytes, as lower-case hexadecimal digits, and Base64.
namespace engine::digest {

std::string md5(std::string_view bytes);
std::string sha256(std::string_view bytes);

std::string base64Encode(std::string_view bytes);
// White space is skipped; anything else that isn't Base64 gives nothing.
std::optional<std::string> base64Decode(std::string_view text);

} // namespace engine::digest
