#pragma once

#include <string_view>

// The shape of a screen in small whole numbers: 1920 × 1080 is 16 by 9.
struct AspectRatio {
    AspectRatio(int x, int y);                    // 0 by 0 for a screen without height
    explicit AspectRatio(std::string_view ratio); // "4:3"; throws convert::Failure for anything else

    bool Equals(const AspectRatio &other) const { return width == other.width && height == other.height; }

    int width = 0;
    int height = 0;
};
