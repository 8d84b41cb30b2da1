/*
 * Tells which number of which object an animated property stands for, as a target, a MovedValue
 * and the axes to change. Place, turn, scale and size belong to the scene object itself, colour
 * and alpha to one of its components. An empty target means that there is nothing to change.
 */
#include "engine/motion/Animated.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"
#include "engine/object/SceneObject.h"

namespace engine {

AnimatedValue findAnimated(SceneObject &object, Animated animated) {
    switch (animated) {
    case Animated::position:
        return {&object, MovedValue::LocalPosition, axes::xy};
    case Animated::anchoredPosition:
        return {&object, MovedValue::AnchoredPosition, axes::xy};
    case Animated::rotation:
        return {&object, MovedValue::LocalAngles, axes::z};
    case Animated::scale:
        return {&object, MovedValue::Scale, axes::xyz};
    case Animated::size:
        return {&object, MovedValue::Size, axes::xy};
    case Animated::colour:
        return {object.component<Graphic>(), MovedValue::Colour, axes::all};
    case Animated::alpha:
        // A CanvasGroup is preferred to the Graphic when the object has both.
        if (const Ref<CanvasGroup> group = object.component<CanvasGroup>())
            return {group, MovedValue::GroupAlpha, axes::alpha};
        return {object.component<Graphic>(), MovedValue::Colour, axes::alpha};
    // Neither is a number that can be blended, so the result stays empty and
    // AuthoredTween::problem reports it.
    case Animated::sprite:
    case Animated::active:
        break;
    }
    return {};
}

} // namespace engine
