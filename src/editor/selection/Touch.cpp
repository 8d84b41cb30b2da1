/*
 * Updates a press; straying over 0.1 pixels makes it a drag, even after returning.
 */
#include "editor/selection/Touch.h"

#include <glm/geometric.hpp>

void Touch::UpdateTouch(float increment, glm::vec2 pos) {
    constexpr float longestTap = 0.1f; // pixels
    _touchPos = pos;
    _touchTime += increment;
    if (glm::distance(_touchOrigin, pos) > longestTap)
        _touchType = TouchType::Drag;
}
