#pragma once

#include "engine/draw/rendering/DrawList.h"

namespace engine {

// What changes on the screen when one draw list follows another: a few upright parts, so that small movements far apart
// don't count as a large one.
class ChangedParts {
public:
    struct Part { // in pixels
        glm::vec2 low{0}, high{0};
        bool isEmpty() const { return low.x >= high.x || low.y >= high.y; }
        float area() const { return isEmpty() ? 0 : (high.x - low.x) * (high.y - low.y); }
    };

    // The whole screen when nothing is shown that can be relied on.
    ChangedParts(const DrawList *shown, const DrawList &next, glm::vec2 screen);

    auto begin() const { return _parts.begin(); }
    auto end() const { return _parts.end(); }
    float area() const;

private:
    struct Quads;

    void compare(const Quads &shown, const Quads &next);
    void add(const Part &changed);

    std::array<Part, 8> _parts;
};

} // namespace engine
