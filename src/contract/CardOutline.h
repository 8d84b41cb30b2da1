#pragma once

#include <array>
#include <glm/vec2.hpp>

namespace engine {
class Value;
}

// The rectangle that a card takes when it rests on the table, in the units of a layout. Covering is decided by these
// and never by the views, which may be turning or flying.
class CardOutline {
public:
    static constexpr float width = 180;
    static constexpr float height = 252;

    CardOutline(glm::vec2 centre, int degrees);
    explicit CardOutline(const engine::Value &card); // of a layout

    const std::array<glm::vec2, 4> &corners() const { return _corners; }
    // A mere touch counts.
    bool overlaps(const CardOutline &other) const;

private:
    bool hasEdgeApartFrom(const CardOutline &other) const;

    std::array<glm::vec2, 4> _corners;
    glm::vec2 _centre;
    glm::vec2 _reach; // from the centre to the upright box around the corners
};
