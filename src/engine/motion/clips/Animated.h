#pragma once

#include "engine/motion/MovedValue.h"

namespace engine {

class SceneObject;

// What clips and authored tweens can change on an object, by the names that their files use.
enum class Animated { Position, AnchoredPosition, Rotation, Scale, Size, Colour, Alpha, Sprite, Active };

// A value of one object or component, as tweens change it.
struct AnimatedValue {
    Ref<Object> target; // none when the object lacks the component
    MovedValue value = MovedValue::Nothing;
    Axes axes = axes::all;
};

// The alpha is that of the object's newest canvas group, else that of its graphic. Sprites and active flags are no
// numbers.
AnimatedValue findAnimated(SceneObject &object, Animated animated);

} // namespace engine
