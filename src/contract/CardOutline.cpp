#include "contract/CardOutline.h"

#include "engine/value/Value.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

// The shadow that the corners cast on an axis, from its lower end to its upper one.
std::pair<float, float> project(const std::array<glm::vec2, 4> &corners, glm::vec2 axis) {
    const auto along = [&](std::size_t i) { return corners[i].x * axis.x + corners[i].y * axis.y; };
    return std::minmax({along(0), along(1), along(2), along(3)});
}

} // namespace

CardOutline::CardOutline(glm::vec2 centre, int degrees) : _centre(centre) {
    const double angle = degrees * std::numbers::pi / 180;
    const glm::vec2 right(std::cos(angle) * width / 2, std::sin(angle) * width / 2);
    const glm::vec2 up(-std::sin(angle) * height / 2, std::cos(angle) * height / 2);
    _corners = {centre - right - up, centre - right + up, centre + right + up, centre + right - up};
    _reach = {std::abs(right.x) + std::abs(up.x), std::abs(right.y) + std::abs(up.y)};
}

// The game lays cards at whole units.
CardOutline::CardOutline(const engine::Value &card)
    : CardOutline({card["x"].integer(), card["y"].integer()}, int(card["rot"].integer())) {}

bool CardOutline::overlaps(const CardOutline &other) const {
    const bool farApart = std::abs(_centre.x - other._centre.x) > _reach.x + other._reach.x ||
                          std::abs(_centre.y - other._centre.y) > _reach.y + other._reach.y;
    return !farApart && !hasEdgeApartFrom(other) && !other.hasEdgeApartFrom(*this);
}

// The test of the separating axis. Opposite edges share theirs, so two of the four are enough.
bool CardOutline::hasEdgeApartFrom(const CardOutline &other) const {
    for (std::size_t edge = 0; edge < 2; ++edge) {
        const glm::vec2 from = _corners[edge], to = _corners[edge + 1];
        const glm::vec2 axis(to.y - from.y, from.x - to.x);
        const auto [low, high] = project(_corners, axis);
        const auto [otherLow, otherHigh] = project(other._corners, axis);
        if (high < otherLow || otherHigh < low)
            return true;
    }
    return false;
}
