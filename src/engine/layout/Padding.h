#pragma once

namespace engine {

// The room that stays free inside the four sides of a rectangle, in whole units.
struct Padding {
    int left = 0;
    int right = 0;
    int top = 0;
    int bottom = 0;

    int horizontal() const { return left + right; }
    int vertical() const { return top + bottom; }
    friend bool operator==(const Padding &, const Padding &) = default;
};

} // namespace engine
