#pragma once

#include "engine/object/SceneObject.h"

namespace ElementRectExtensions {

// Moves the pivot and leaves the rectangle where it is on the screen. Does nothing with null.
void SetPivot(const engine::Ref<engine::SceneObject> &element, glm::vec2 pivot);

// What an anchored position inside one rectangle is inside another.
glm::vec2 TransformAnchoredPosition(const engine::Transform &from, const engine::Transform &to,
                                    glm::vec2 anchoredPosition);

} // namespace ElementRectExtensions
