#pragma once

#include "engine/object/Ref.h"

#include <glm/vec4.hpp>

namespace engine {

// What tweens and clips can change. Those up to Pivot belong to a SceneObject, the others to a component.
enum class MovedValue : unsigned char {
    Nothing,
    WorldPosition,
    LocalPosition,
    AnchoredPosition,
    Scale,
    WorldAngles,
    LocalAngles,
    Size,
    Anchors, // both, as x y x y
    Pivot,
    Colour,        // of a Graphic
    GroupAlpha,    // of a CanvasGroup
    FillAmount,    // of an Image
    PreferredSize, // of a LayoutElement
};

// Which of a value's numbers are changed, one bit each.
using Axes = unsigned char;
namespace axes {
inline constexpr Axes x = 1, y = 2, z = 4, w = 8, xy = 3, xyz = 7, all = 15;
inline constexpr Axes alpha = w;
} // namespace axes

glm::vec4 readMoved(MovedValue value, const Object &target);
// Where a change begins: an element that asked its layout group for no size begins with the one it has.
glm::vec4 readStart(MovedValue value, const Object &target);
// Leaves the other axes as they are.
void writeMoved(MovedValue value, Object &target, Axes axes, const glm::vec4 &numbers);

} // namespace engine
