/*
 * Maps what a clip or authored tween wants to change to the object or component that holds it, the
 * value there and the axes of it that are meant. Place, turn and size belong to the object itself,
 * while a colour or alpha needs a component.
 */
#include "engine/motion/clips/Animated.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Graphic.h"
#include "engine/object/SceneObject.h"

namespace engine {

AnimatedValue findAnimated(SceneObject &object, Animated animated) {
    switch (animated) {
    case Animated::Position:
        return {&object, MovedValue::LocalPosition, axes::xy};
    case Animated::AnchoredPosition:
        return {&object, MovedValue::AnchoredPosition, axes::xy};
    case Animated::Rotation:
        return {&object, MovedValue::LocalAngles, axes::z};
    case Animated::Scale:
        return {&object, MovedValue::Scale, axes::xyz};
    case Animated::Size:
        return {&object, MovedValue::Size, axes::xy};
    case Animated::Colour:
        return {object.component<Graphic>(), MovedValue::Colour, axes::all};
    case Animated::Alpha:
        if (const auto groups = object.components<CanvasGroup>(); !groups.empty())
            return {groups.back(), MovedValue::GroupAlpha, axes::alpha};
        // Without a canvas group, alpha is part of the graphic's colour, which Colour covers with
        // all its axes.
        return {object.component<Graphic>(), MovedValue::Colour, axes::alpha};
    case Animated::Sprite:
    case Animated::Active:
        break;
    }
    return {};
}

} // namespace engine
