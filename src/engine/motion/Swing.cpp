#include "engine/motion/Swing.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

namespace engine {

namespace {

// The same number for the same question: a shake can be sent back and forth in time.
float randomFrom0To1(std::uint32_t variant, std::uint32_t index) {
    std::uint32_t bits = variant * 0x9E3779B9u ^ index * 0x85EBCA6Bu;
    bits = (bits ^ bits >> 16) * 0x7FEB352Du;
    bits = (bits ^ bits >> 15) * 0x846CA68Bu;
    return float((bits ^ bits >> 16) >> 8) / float(1 << 24);
}

} // namespace

glm::vec4 Swing::at(float part) const {
    if (part <= 0 || part >= 1)
        return {};
    const float along = part * float(count);
    const int index = std::min(int(along), count - 1);
    const float rest = along - float(index);
    if (kind == Kind::Jump)
        return strength * (4 * rest * (1 - rest));
    return glm::mix(turningPoint(index - 1), turningPoint(index), rest * (2 - rest));
}

// Swings end on alternating sides, the last one in the middle.
glm::vec4 Swing::turningPoint(int index) const {
    if (index < 0 || index >= count - 1)
        return {};
    const float left = 1 - float(index) / float(count);
    const bool otherSide = index % 2 == 1;
    if (kind == Kind::Punch)
        return strength * (otherSide ? -elasticity * left : left);
    glm::vec4 point = strength * (otherSide ? -1.0f : 1.0f) * (fades ? left : 1.0f);
    const float off = randomness * (2 * randomFrom0To1(variant, std::uint32_t(index) + 1) - 1);
    if (strength.x == 0 || strength.y == 0)
        return point * (1 - std::abs(off) / 180);
    const float direction = glm::radians(360 * randomFrom0To1(variant, 0) + off);
    point.x *= std::cos(direction);
    point.y *= std::sin(direction);
    return point;
}

} // namespace engine
