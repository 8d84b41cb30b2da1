#pragma once

#include <glm/vec2.hpp>

namespace engine {

// What a component asks of the layout for its object. Below zero means that it has no wish; of several components on
// one object the one with the higher priority is heard, among equals the larger wish counts. Whoever changes its mind
// says so with `object().layoutChanged()`.
struct ILayoutElement {
    virtual ~ILayoutElement() = default;
    // The height may depend on the width that `preferredHeight` was last asked about.
    virtual glm::vec2 minimumSize() const { return {-1, -1}; }
    virtual float preferredWidth() const { return -1; }
    // Texts are higher when they get less width.
    virtual float preferredHeight(float width) const { return (void)width, -1; }
    virtual glm::vec2 flexibleSize() const { return {-1, -1}; }
    virtual int layoutPriority() const { return 0; }
    // Groups leave the object alone.
    virtual bool ignoresLayout() const { return false; }
};

} // namespace engine
