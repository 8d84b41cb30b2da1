/*
 * Reads and writes the values that tweens and clips change, all in the shape of four numbers, so
 * that one piece of arithmetic serves them all. The MovedValue decides what type the target is
 * cast to and which of the four numbers count. Reading and writing must use the same places in the
 * vector, because writeMoved mixes the present numbers with the new ones when only some axes
 * change.
 */
#include "engine/motion/MovedValue.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/object/SceneObject.h"

namespace engine {

namespace {

// The cast isn't checked: the value and the target must fit together, or the behaviour is
// undefined.
Transform &transform(Object &target) {
    return static_cast<SceneObject &>(target).transform();
}

// How many numbers the value has, as axes.
Axes extent(MovedValue value) {
    // A mask that covers this extent lets writeMoved skip reading the present value. The group's
    // alpha counts as w alone, so axes::alpha covers it fully.
    switch (value) {
    case MovedValue::AnchoredPosition:
    case MovedValue::Size:
    case MovedValue::Pivot:
    case MovedValue::PreferredSize:
        return axes::xy;
    case MovedValue::FillAmount:
        return axes::x;
    case MovedValue::Anchors:
    case MovedValue::Colour:
        return axes::all;
    case MovedValue::GroupAlpha:
        return axes::alpha;
    default:
        return axes::xyz;
    }
}

// Between anchors that lie together the size is a stored value, and no layout is asked for.
bool hasOwnSize(const Transform &transform) {
    return transform.anchorMin() == transform.anchorMax();
}

// Writes every number the value has; the caller has to fill in those that should stay as they are.
void writeAll(MovedValue value, Object &target, const glm::vec4 &numbers) {
    switch (value) {
    case MovedValue::Nothing:
        return;
    case MovedValue::WorldPosition:
        return transform(target).setWorldPosition(glm::vec3(numbers));
    case MovedValue::LocalPosition:
        return transform(target).setLocalPosition(glm::vec3(numbers));
    case MovedValue::AnchoredPosition:
        return transform(target).setAnchoredPosition(glm::vec2(numbers));
    case MovedValue::Scale:
        return transform(target).setLocalScale(glm::vec3(numbers));
    case MovedValue::WorldAngles:
        return transform(target).setWorldAngles(glm::vec3(numbers));
    case MovedValue::LocalAngles:
        return transform(target).setLocalAngles(glm::vec3(numbers));
    case MovedValue::Size:
        // With the anchors together the delta is the size itself. With the anchors apart it is
        // only the difference from the stretch between them, so the size has to be set as a whole.
        return hasOwnSize(transform(target)) ? transform(target).setSizeDelta(glm::vec2(numbers))
                                             : transform(target).setSize(glm::vec2(numbers));
    // The first two numbers are the lower anchor, the last two the upper, as readMoved returns
    // them.
    case MovedValue::Anchors:
        return transform(target).setAnchors({numbers.x, numbers.y}, {numbers.z, numbers.w});
    case MovedValue::Pivot:
        return transform(target).setPivot(glm::vec2(numbers));
    case MovedValue::Colour:
        return static_cast<Graphic &>(target).setColour({numbers.x, numbers.y, numbers.z, numbers.w});
    case MovedValue::GroupAlpha:
        return static_cast<CanvasGroup &>(target).setAlpha(numbers.w);
    case MovedValue::FillAmount:
        return static_cast<Image &>(target).setFillAmount(numbers.x);
    case MovedValue::PreferredSize:
        static_cast<LayoutElement &>(target).setPreferredWidth(numbers.x);
        return static_cast<LayoutElement &>(target).setPreferredHeight(numbers.y);
    }
}

} // namespace

// Numbers that the value doesn't have are 0. The const is cast away so that reading can share the
// transform helper with writing; nothing is changed here.
glm::vec4 readMoved(MovedValue value, const Object &object) {
    auto &target = const_cast<Object &>(object);
    switch (value) {
    case MovedValue::Nothing:
        break;
    case MovedValue::WorldPosition:
        return {transform(target).worldPosition(), 0};
    case MovedValue::LocalPosition:
        return {transform(target).localPosition(), 0};
    case MovedValue::AnchoredPosition:
        return {transform(target).anchoredPosition(), 0, 0};
    case MovedValue::Scale:
        return {transform(target).localScale(), 0};
    case MovedValue::WorldAngles:
        return {transform(target).worldAngles(), 0};
    case MovedValue::LocalAngles:
        return {transform(target).localAngles(), 0};
    case MovedValue::Size:
        // The same choice as in writeAll, so that what is read can be written back unchanged.
        return {hasOwnSize(transform(target)) ? transform(target).sizeDelta() : transform(target).rect().size(), 0, 0};
    case MovedValue::Anchors:
        return {transform(target).anchorMin(), transform(target).anchorMax()};
    case MovedValue::Pivot:
        return {transform(target).pivot(), 0, 0};
    case MovedValue::Colour: {
        const Colour &colour = static_cast<Graphic &>(target).colour();
        return {colour.red, colour.green, colour.blue, colour.alpha};
    }
    // Alpha goes into the fourth place, as in a colour, so axes::alpha fits both.
    case MovedValue::GroupAlpha:
        return {0, 0, 0, static_cast<CanvasGroup &>(target).alpha()};
    case MovedValue::FillAmount:
        return {static_cast<Image &>(target).fillAmount(), 0, 0, 0};
    // Returned as stored, with a negative number where no size was asked for; readStart replaces
    // those.
    case MovedValue::PreferredSize: {
        const auto &element = static_cast<LayoutElement &>(target);
        return {element.preferredWidth(), element.preferredHeight(), 0, 0};
    }
    }
    return {};
}

// Each axis is judged by itself: a preferred size of (-1, 40) on an element that is 120 by 30
// starts at (120, 40).
glm::vec4 readStart(MovedValue value, const Object &target) {
    glm::vec4 now = readMoved(value, target);
    if (value == MovedValue::PreferredSize && (now.x < 0 || now.y < 0)) {
        const glm::vec2 size = static_cast<const LayoutElement &>(target).object().transform().rect().size();
        now.x = now.x < 0 ? size.x : now.x;
        now.y = now.y < 0 ? size.y : now.y;
    }
    return now;
}

// Bits beyond the extent do no harm: axes::all on a pivot still counts as complete. With axes::z
// on LocalAngles, 4 doesn't cover 7, so x and y are read first and written back.
void writeMoved(MovedValue value, Object &target, Axes axes, const glm::vec4 &numbers) {
    if ((axes & extent(value)) == extent(value))
        return writeAll(value, target, numbers);
    // Taken from readMoved and not readStart, so a preferred width can change while a height that
    // was never asked for stays negative.
    glm::vec4 mixed = readMoved(value, target);
    // Axis 0 to 3 matches the bits 1, 2, 4 and 8 of the mask.
    for (int axis = 0; axis < 4; ++axis)
        if (axes & 1 << axis)
            mixed[axis] = numbers[axis];
    writeAll(value, target, mixed);
}

} // namespace engine
