#pragma once

#include <array>
#include <cctype>
#include <charconv>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

// The names of an enumeration's members, as they stand in the code, for members from -1 to 62.
namespace engine {

template <class E>
concept Enumeration = std::is_enum_v<E>;

namespace enumeration {

inline constexpr int lowest = -1;
inline constexpr int count = 64;

// The compiler writes a member into this function's own name as "[with auto member = Layer::UI; …]", and a value
// without a member as a cast: "(Layer)7".
template <auto member> constexpr std::string_view spell() {
    std::string_view text = __PRETTY_FUNCTION__;
    text = text.substr(0, text.find_first_of(";]"));
    const std::size_t start = text.find_last_of(" :)") + 1;
    return text[start - 1] == ')' ? std::string_view() : text.substr(start);
}

template <Enumeration E, std::size_t... index>
constexpr std::array<std::string_view, count> spellAll(std::index_sequence<index...>) {
    return {spell<static_cast<E>(int(index) + lowest)>()...};
}

template <Enumeration E> inline constexpr auto names = spellAll<E>(std::make_index_sequence<count>());

} // namespace enumeration

// Empty for a value that has no member.
template <Enumeration E> constexpr std::string_view enumName(E value) {
    const long index = long(value) - enumeration::lowest;
    return index >= 0 && index < enumeration::count ? enumeration::names<E>[std::size_t(index)] : std::string_view();
}

// The member of that name, with exactly these letters, or of that number.
template <Enumeration E> std::optional<E> parseEnum(std::string_view text) {
    if (text.empty())
        return std::nullopt;
    for (int i = 0; i < enumeration::count; ++i)
        if (enumeration::names<E>[std::size_t(i)] == text)
            return static_cast<E>(i + enumeration::lowest);
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        return std::nullopt;
    return static_cast<E>(number);
}

// The same for templates, clips and other assets, which write "centre" for the member Centre.
template <Enumeration E> std::optional<E> parseAuthoredEnum(std::string_view text) {
    const std::optional<E> exact = parseEnum<E>(text);
    if (exact || text.empty())
        return exact;
    std::string capital(text);
    capital[0] = char(std::toupper(static_cast<unsigned char>(capital[0])));
    return parseEnum<E>(capital);
}

} // namespace engine
