#include "engine/value/Digest.h"

#include <openssl/evp.h>

namespace engine::digest {

namespace {

std::string hexadecimal(const unsigned char *bytes, unsigned count) {
    static constexpr char digits[] = "0123456789abcdef";
    std::string text;
    for (unsigned i = 0; i < count; ++i) {
        text += digits[bytes[i] >> 4];
        text += digits[bytes[i] & 15];
    }
    return text;
}

std::string digest(std::string_view bytes, const EVP_MD *method) {
    unsigned char result[EVP_MAX_MD_SIZE];
    unsigned count = 0;
    EVP_Digest(bytes.data(), bytes.size(), result, &count, method, nullptr);
    return hexadecimal(result, count);
}

} // namespace

std::string md5(std::string_view bytes) {
    return digest(bytes, EVP_md5());
}

std::string sha256(std::string_view bytes) {
    return digest(bytes, EVP_sha256());
}

std::string base64Encode(std::string_view bytes) {
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    const auto *data = reinterpret_cast<const unsigned char *>(bytes.data());
    text.resize(std::size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char *>(text.data()), data, int(bytes.size()))));
    return text;
}

std::optional<std::string> base64Decode(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits,
                  [](char character) { return std::string_view(" \t\r\n").find(character) != std::string_view::npos; });
    const std::size_t padding = digits.size() - std::min(digits.find('='), digits.size());
    if (digits.size() % 4 || padding > 2 || digits.find_first_not_of('=', digits.size() - padding) != digits.npos)
        return {};
    std::string bytes(digits.size() / 4 * 3, '\0');
    const auto *data = reinterpret_cast<const unsigned char *>(digits.data());
    if (EVP_DecodeBlock(reinterpret_cast<unsigned char *>(bytes.data()), data, int(digits.size())) < 0)
        return {};
    bytes.resize(bytes.size() - padding);
    return bytes;
}

} // namespace engine::digest
