#pragma once

#include <cstdint>
#include <glm/vec4.hpp>

namespace engine {

// A way that isn't straight: it leaves the line between start and end and returns to it.
struct Swing {
    enum class Kind : unsigned char { Jump, Shake, Punch };

    // How far off the line the target is after that part of the time.
    glm::vec4 at(float part) const;

    Kind kind = Kind::Jump;
    bool fades = true;         // a shake calms down
    int count = 1;             // arcs of a jump, swings of the others
    float randomness = 0;      // of a shake, in degrees off its line
    float elasticity = 1;      // of a punch: how far it goes to the other side
    glm::vec4 strength{0};     // the top of an arc, the widest swing
    std::uint32_t variant = 0; // so that no two shakes are alike

private:
    glm::vec4 turningPoint(int index) const;
};

} // namespace engine
