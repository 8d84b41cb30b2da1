#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace engine {

// A colour with its opacity, each part from 0 to 1.
struct Colour {
    float red = 1;
    float green = 1;
    float blue = 1;
    float alpha = 1;

    static constexpr Colour rgb(std::uint32_t rgb, float alpha = 1) {
        return {float(rgb >> 16 & 255) / 255, float(rgb >> 8 & 255) / 255, float(rgb & 255) / 255, alpha};
    }
    // "#RRGGBB", "#RRGGBBAA" or a name from the game's palette, such as "ink" or "cream".
    static std::optional<Colour> parse(std::string_view text);

    // Eight bits a part, red in the lowest byte.
    constexpr std::uint32_t packed() const {
        const auto byte = [](float part) { return std::uint32_t((part > 0 ? part < 1 ? part : 1 : 0) * 255 + 0.5f); };
        return byte(red) | byte(green) << 8 | byte(blue) << 16 | byte(alpha) << 24;
    }
    constexpr Colour withAlpha(float newAlpha) const { return {red, green, blue, newAlpha}; }
    friend constexpr Colour operator*(const Colour &a, const Colour &b) {
        return {a.red * b.red, a.green * b.green, a.blue * b.blue, a.alpha * b.alpha};
    }
    friend constexpr bool operator==(const Colour &, const Colour &) = default;
};

constexpr Colour mix(const Colour &from, const Colour &to, float part) {
    return {from.red + (to.red - from.red) * part, from.green + (to.green - from.green) * part,
            from.blue + (to.blue - from.blue) * part, from.alpha + (to.alpha - from.alpha) * part};
}

inline constexpr Colour white;
inline constexpr Colour transparent{1, 1, 1, 0};

} // namespace engine
