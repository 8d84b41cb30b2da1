#include "engine/motion/Tween.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/motion/Movements.h"

namespace engine {

namespace {

Movement &make(MovedValue value, const Ref<Object> &target, Axes axes, const glm::vec4 &to, float seconds) {
    return Movements::all().makeTween(value, target, axes, to, seconds);
}

Tween change(MovedValue value, const Movable &target, Axes axes, const glm::vec4 &to, float seconds) {
    return Tween(make(value, target.object(), axes, to, seconds));
}

Tween turn(MovedValue value, const Movable &target, glm::vec3 to, float seconds) {
    Movement &movement = make(value, target.object(), axes::xyz, {to, 0}, seconds);
    movement.shortest = true;
    return Tween(movement);
}

Tween swing(MovedValue value, const Movable &target, float seconds, const Swing &swing) {
    Axes axes = 0;
    for (int axis = 0; axis < 3; ++axis)
        if (swing.strength[axis] != 0)
            axes |= Axes(1 << axis);
    Movement &movement = make(value, target.object(), axes, {}, seconds);
    movement.ease = Ease::Linear;
    movement.swing = std::make_unique<Swing>(swing);
    movement.swing->variant = movement.generation;
    return Tween(movement);
}

int swings(int perSecond, float seconds) {
    return std::max(int(float(perSecond) * seconds), 2);
}

Tween shake(MovedValue value, const Movable &target, float seconds, glm::vec3 strength, const ShakeLook &look) {
    Tween tween = swing(value, target, seconds,
                        {.kind = Swing::Kind::Shake,
                         .fades = look.fadeOut,
                         .count = swings(look.vibrato, seconds),
                         .randomness = look.randomness,
                         .strength = {strength, 0}});
    return look.snapping ? tween.snap() : tween;
}

} // namespace

Tween &Tween::relative() {
    if (Movement *const found = movement())
        found->relative = true;
    return *this;
}

Tween &Tween::from() {
    if (Movement *const found = movement())
        found->turnRound();
    return *this;
}

Tween &Tween::snap() {
    if (Movement *const found = movement())
        found->snapped = true;
    return *this;
}

Tween &Tween::towards(std::function<glm::vec3()> place) {
    if (Movement *const found = movement())
        found->aim = std::make_unique<std::function<glm::vec3()>>(std::move(place));
    return *this;
}

// --- Place ---

Tween moveWorld(const Movable &target, glm::vec3 to, float seconds) {
    return change(MovedValue::WorldPosition, target, axes::xyz, {to, 0}, seconds);
}

Tween moveWorld(const Movable &target, glm::vec2 to, float seconds) {
    return change(MovedValue::WorldPosition, target, axes::xy, {to, 0, 0}, seconds);
}

Tween moveWorldX(const Movable &target, float to, float seconds) {
    return change(MovedValue::WorldPosition, target, axes::x, {to, 0, 0, 0}, seconds);
}

Tween moveWorldY(const Movable &target, float to, float seconds) {
    return change(MovedValue::WorldPosition, target, axes::y, {0, to, 0, 0}, seconds);
}

Tween moveWorldZ(const Movable &target, float to, float seconds) {
    return change(MovedValue::WorldPosition, target, axes::z, {0, 0, to, 0}, seconds);
}

Tween moveLocal(const Movable &target, glm::vec3 to, float seconds) {
    return change(MovedValue::LocalPosition, target, axes::xyz, {to, 0}, seconds);
}

Tween moveLocal(const Movable &target, glm::vec2 to, float seconds) {
    return change(MovedValue::LocalPosition, target, axes::xy, {to, 0, 0}, seconds);
}

Tween moveLocalX(const Movable &target, float to, float seconds) {
    return change(MovedValue::LocalPosition, target, axes::x, {to, 0, 0, 0}, seconds);
}

Tween moveLocalY(const Movable &target, float to, float seconds) {
    return change(MovedValue::LocalPosition, target, axes::y, {0, to, 0, 0}, seconds);
}

Tween moveAnchored(const Movable &target, glm::vec2 to, float seconds) {
    return change(MovedValue::AnchoredPosition, target, axes::xy, {to, 0, 0}, seconds);
}

Tween moveAnchoredX(const Movable &target, float to, float seconds) {
    return change(MovedValue::AnchoredPosition, target, axes::x, {to, 0, 0, 0}, seconds);
}

Tween moveAnchoredY(const Movable &target, float to, float seconds) {
    return change(MovedValue::AnchoredPosition, target, axes::y, {0, to, 0, 0}, seconds);
}

Tween jump(const Movable &target, glm::vec3 to, float height, int arcs, float seconds) {
    Movement &movement = make(MovedValue::WorldPosition, target.object(), axes::xyz, {to, 0}, seconds);
    movement.ease = Ease::Linear;
    movement.swing = std::make_unique<Swing>(Swing{.count = std::max(arcs, 1), .strength = {0, height, 0, 0}});
    return Tween(movement);
}

// --- Size and turn ---

Tween scale(const Movable &target, float to, float seconds) {
    return scale(target, glm::vec3(to), seconds);
}

Tween scale(const Movable &target, glm::vec3 to, float seconds) {
    return change(MovedValue::Scale, target, axes::xyz, {to, 0}, seconds);
}

Tween scaleX(const Movable &target, float to, float seconds) {
    return change(MovedValue::Scale, target, axes::x, {to, 0, 0, 0}, seconds);
}

Tween scaleY(const Movable &target, float to, float seconds) {
    return change(MovedValue::Scale, target, axes::y, {0, to, 0, 0}, seconds);
}

Tween rotate(const Movable &target, glm::vec3 to, float seconds) {
    return turn(MovedValue::LocalAngles, target, to, seconds);
}

Tween rotateWorld(const Movable &target, glm::vec3 to, float seconds) {
    return turn(MovedValue::WorldAngles, target, to, seconds);
}

Tween rotateFully(const Movable &target, glm::vec3 to, float seconds) {
    return change(MovedValue::LocalAngles, target, axes::xyz, {to, 0}, seconds);
}

Tween rotateWorldFully(const Movable &target, glm::vec3 to, float seconds) {
    return change(MovedValue::WorldAngles, target, axes::xyz, {to, 0}, seconds);
}

Tween spin(const Movable &target, float degrees, float seconds) {
    return change(MovedValue::LocalAngles, target, axes::z, {0, 0, degrees, 0}, seconds).relative();
}

Tween resize(const Movable &target, glm::vec2 to, float seconds) {
    return change(MovedValue::Size, target, axes::xy, {to, 0, 0}, seconds);
}

Tween moveAnchors(const Movable &target, glm::vec2 min, glm::vec2 max, float seconds) {
    return change(MovedValue::Anchors, target, axes::all, {min, max}, seconds);
}

Tween movePivot(const Movable &target, glm::vec2 to, float seconds) {
    return change(MovedValue::Pivot, target, axes::xy, {to, 0, 0}, seconds);
}

Tween movePivotX(const Movable &target, float to, float seconds) {
    return change(MovedValue::Pivot, target, axes::x, {to, 0, 0, 0}, seconds);
}

Tween movePivotY(const Movable &target, float to, float seconds) {
    return change(MovedValue::Pivot, target, axes::y, {0, to, 0, 0}, seconds);
}

Tween preferSize(const Ref<LayoutElement> &target, glm::vec2 to, float seconds) {
    return Tween(make(MovedValue::PreferredSize, target, axes::xy, {to, 0, 0}, seconds));
}

Tween preferWidth(const Ref<LayoutElement> &target, float to, float seconds) {
    return Tween(make(MovedValue::PreferredSize, target, axes::x, {to, 0, 0, 0}, seconds));
}

Tween preferHeight(const Ref<LayoutElement> &target, float to, float seconds) {
    return Tween(make(MovedValue::PreferredSize, target, axes::y, {0, to, 0, 0}, seconds));
}

// --- Looks ---

Tween tint(const Ref<Graphic> &target, const Colour &to, float seconds) {
    return Tween(make(MovedValue::Colour, target, axes::all, {to.red, to.green, to.blue, to.alpha}, seconds));
}

Tween fade(const Ref<Graphic> &target, float alpha, float seconds) {
    return Tween(make(MovedValue::Colour, target, axes::alpha, {0, 0, 0, alpha}, seconds));
}

Tween fade(const Ref<CanvasGroup> &target, float alpha, float seconds) {
    return Tween(make(MovedValue::GroupAlpha, target, axes::alpha, {0, 0, 0, alpha}, seconds));
}

Tween fill(const Ref<Image> &target, float amount, float seconds) {
    return Tween(make(MovedValue::FillAmount, target, axes::x, {amount, 0, 0, 0}, seconds));
}

// --- Anything else ---

Tween tween(Owner owner, std::function<double()> read, std::function<void(double)> write, double to, float seconds) {
    Movement &movement = make(MovedValue::Nothing, Ref<Object>(nullptr, owner.handle()), axes::all, {}, seconds);
    movement.number.reset(new Movement::Number{std::move(owner), std::move(read), std::move(write), 0, to});
    return Tween(movement);
}

// --- Back and forth about the present value ---

Tween shakePosition(const Movable &target, float seconds, glm::vec3 strength, ShakeLook look) {
    return shake(MovedValue::LocalPosition, target, seconds, strength, look);
}

Tween shakePosition(const Movable &target, float seconds, float strength, ShakeLook look) {
    return shakePosition(target, seconds, {strength, strength, 0}, look);
}

Tween shakeAnchored(const Movable &target, float seconds, glm::vec2 strength, ShakeLook look) {
    return shake(MovedValue::AnchoredPosition, target, seconds, {strength, 0}, look);
}

Tween shakeAnchored(const Movable &target, float seconds, float strength, ShakeLook look) {
    return shakeAnchored(target, seconds, glm::vec2(strength), look);
}

Tween shakeRotation(const Movable &target, float seconds, glm::vec3 strength, ShakeLook look) {
    return shake(MovedValue::LocalAngles, target, seconds, strength, look);
}

Tween shakeRotation(const Movable &target, float seconds, float strength, ShakeLook look) {
    return shakeRotation(target, seconds, {0, 0, strength}, look);
}

Tween punchPosition(const Movable &target, glm::vec3 blow, float seconds, int vibrato, float elasticity) {
    return swing(MovedValue::LocalPosition, target, seconds,
                 {.kind = Swing::Kind::Punch,
                  .count = swings(vibrato, seconds),
                  .elasticity = elasticity,
                  .strength = {blow, 0}});
}

} // namespace engine
