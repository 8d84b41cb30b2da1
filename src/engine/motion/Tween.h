#pragma once

#include "engine/motion/Playback.h"
#include "engine/object/SceneObject.h"

#include <concepts>

namespace engine {

struct Colour;
class CanvasGroup;
class Graphic;
class Image;
class LayoutElement;

// A change of one value over a time. It begins by itself with the next frame, unless it is paused or added to a
// Sequence first, and ends silently when its target has gone:
//
//     moveAnchoredX(panel, -700, 1).ease(Ease::OutBack).delay(0.2f).onComplete(this, [this] { showPieces(); });
//
// The start is read when the delay is over. Tweens don't replace one another: of several that change one value, the
// one made last wins.
class Tween : public PlaybackOptions<Tween> {
public:
    using PlaybackOptions::PlaybackOptions;

    // The value given counts from where the target then is.
    Tween &relative();
    // The value given is where the target comes from, at once; it goes to where it is now. Comes after `relative`.
    Tween &from();
    // Whole units only.
    Tween &snap();
    // For a move to a point on the screen: where that lies when the window has changed its shape on the way. The rest
    // of the way then leads there.
    Tween &towards(std::function<glm::vec3()> place);
};

// Whose place, turn or size changes: an object, also by way of one of its components.
class Movable {
public:
    Movable(SceneObject &object) : _object(&object) {}
    Movable(const Ref<SceneObject> &object) : _object(object) {}
    template <std::derived_from<Component> T> Movable(const Ref<T> &part) : _object(part ? &part->object() : nullptr) {}
    template <std::derived_from<Component> T> Movable(const T *part) : _object(&part->object()) {}

    const Ref<SceneObject> &object() const { return _object; }

private:
    Ref<SceneObject> _object;
};

// --- Place ---

// To a point on the screen, in pixels. A point of two numbers keeps the depth.
Tween moveWorld(const Movable &target, glm::vec3 to, float seconds);
Tween moveWorld(const Movable &target, glm::vec2 to, float seconds);
Tween moveWorldX(const Movable &target, float to, float seconds);
Tween moveWorldY(const Movable &target, float to, float seconds);
Tween moveWorldZ(const Movable &target, float to, float seconds);

// Relative to the parent's pivot.
Tween moveLocal(const Movable &target, glm::vec3 to, float seconds);
Tween moveLocal(const Movable &target, glm::vec2 to, float seconds);
Tween moveLocalX(const Movable &target, float to, float seconds);
Tween moveLocalY(const Movable &target, float to, float seconds);

Tween moveAnchored(const Movable &target, glm::vec2 to, float seconds);
Tween moveAnchoredX(const Movable &target, float to, float seconds);
Tween moveAnchoredY(const Movable &target, float to, float seconds);

// To a point on the screen in arcs of that height. Even along the way, unless an ease is chosen.
Tween jump(const Movable &target, glm::vec3 to, float height, int arcs, float seconds);

// --- Size and turn ---

Tween scale(const Movable &target, float to, float seconds);
Tween scale(const Movable &target, glm::vec3 to, float seconds);
Tween scaleX(const Movable &target, float to, float seconds);
Tween scaleY(const Movable &target, float to, float seconds);

// To an angle in degrees about the axes x, y and z: the shortest way there.
Tween rotate(const Movable &target, glm::vec3 to, float seconds);
Tween rotateWorld(const Movable &target, glm::vec3 to, float seconds);
// Through the full angle: from 0 to 1080 are three turns.
Tween rotateFully(const Movable &target, glm::vec3 to, float seconds);
Tween rotateWorldFully(const Movable &target, glm::vec3 to, float seconds);
// By so many degrees about its own z axis, from the angle it then has.
Tween spin(const Movable &target, float degrees, float seconds);

// The rectangle's size; the anchored position stays.
Tween resize(const Movable &target, glm::vec2 to, float seconds);
Tween moveAnchors(const Movable &target, glm::vec2 min, glm::vec2 max, float seconds);
Tween movePivot(const Movable &target, glm::vec2 to, float seconds);
Tween movePivotX(const Movable &target, float to, float seconds);
Tween movePivotY(const Movable &target, float to, float seconds);

// The size that the element asks its layout group for; from its present size when it didn't ask for one.
Tween preferSize(const Ref<LayoutElement> &target, glm::vec2 to, float seconds);
Tween preferWidth(const Ref<LayoutElement> &target, float to, float seconds);
Tween preferHeight(const Ref<LayoutElement> &target, float to, float seconds);

// --- Looks ---

Tween tint(const Ref<Graphic> &target, const Colour &to, float seconds);
Tween fade(const Ref<Graphic> &target, float alpha, float seconds);
Tween fade(const Ref<CanvasGroup> &target, float alpha, float seconds);
Tween fill(const Ref<Image> &target, float amount, float seconds);

// --- Anything else ---

// Any number that the owner can read and write. Ends with its owner.
Tween tween(Owner owner, std::function<double()> read, std::function<void(double)> write, double to, float seconds);

// --- Back and forth about the present value ---

struct ShakeLook {
    int vibrato = 10;      // swings a second, at least two in all
    float randomness = 90; // how far off their line the swings may go, in degrees
    bool snapping = false; // whole units only
    bool fadeOut = true;   // calms down towards the end
};

// The strength is the widest swing on each axis, in units or degrees; one number shakes across the picture's plane.
// Shakes and punches that overlap all return to where the first began.
Tween shakePosition(const Movable &target, float seconds, glm::vec3 strength, ShakeLook look = {});
Tween shakePosition(const Movable &target, float seconds, float strength, ShakeLook look = {});
Tween shakeAnchored(const Movable &target, float seconds, glm::vec2 strength, ShakeLook look = {});
Tween shakeAnchored(const Movable &target, float seconds, float strength, ShakeLook look = {});
Tween shakeRotation(const Movable &target, float seconds, glm::vec3 strength, ShakeLook look = {});
Tween shakeRotation(const Movable &target, float seconds, float strength, ShakeLook look = {});

// A blow that the target swings back from. Elasticity from 0 to 1 is how far it goes to the other side.
Tween punchPosition(const Movable &target, glm::vec3 blow, float seconds, int vibrato = 10, float elasticity = 1);

} // namespace engine
