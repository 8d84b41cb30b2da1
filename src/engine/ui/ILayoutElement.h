#pragma once

#include <glm/vec2.hpp>

namespace engine {

// What a component asks of the layout for its object. Below zero means that it has no wish; of several components on
// one object the one with the higher priority is heard, among equals the larger wish counts.
struct ILayoutElement {
    virtual ~ILayoutElement() = default;
    virtual glm::vec2 minimumSize() const { return {-1, -1}; }
    virtual float preferredWidth() const { return -1; }
    // Texts are higher when they get less width.
    virtual float preferredHeight(float width) const { return (void)width, -1; }
    virtual glm::vec2 flexibleSize() const { return {-1, -1}; }
    virtual int layoutPriority() const { return 0; }
};

} // namespace engine
