/*
 * Builds the flights out of tweens. Fly, FlyX, FlyY and flyZ make the moves; curve and arc run
 * them side by side under different eases, and the difference between those eases is what bends
 * the path. A Sequence is a handle to shared steps: helpers add to the caller's own sequence,
 * which is why some calls here can drop the result. A step that is appended waits for all before
 * it to end, while a joined one starts together with the step before it, so the order of the calls
 * decides the timing.
 */
#include "ui/animation/ABAnimation.h"

#include "core/values/Chance.h"
#include "engine/draw/CanvasGroup.h"
#include "engine/draw/Image.h"

using namespace engine;

namespace ABAnimation {

static float within(float limit) {
    return Helpers::RandomFloat(-limit, limit);
}

// --- Along one line or curve ---

Tween Fly(const Movable &t, const ScreenPosition &destination, float duration) {
    // The lambda keeps its own copy of the destination, since the tween goes on after the caller's
    // reference is gone.
    return moveWorld(t, destination.position(), duration).towards([destination] { return destination.position(); });
}

Tween FlyX(const Movable &t, const ScreenPosition &destination, float duration) {
    return moveWorldX(t, destination.position().x, duration).towards([destination] { return destination.position(); });
}

Tween FlyY(const Movable &t, const ScreenPosition &destination, float duration) {
    return moveWorldY(t, destination.position().y, duration).towards([destination] { return destination.position(); });
}

static Tween flyZ(const Movable &t, const ScreenPosition &destination, float duration) {
    return moveWorldZ(t, destination.position().z, duration).towards([destination] { return destination.position(); });
}

// Leaves z as it is; a flight that must also arrive in depth uses arc or joins flyZ.
static Sequence curve(Sequence &s, const Movable &t, const ScreenPosition &to, float duration, Ease across, Ease up) {
    return s.append(FlyX(t, to, duration).ease(across)).join(FlyY(t, to, duration).ease(up));
}

static Sequence arc(Sequence &s, const Movable &t, const ScreenPosition &to, float duration, Ease across, Ease up) {
    return curve(s, t, to, duration, across, up).join(flyZ(t, to, duration).ease(Ease::Linear));
}

Sequence Anim_SimpleMove(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    return s.append(Fly(t, destination, 0.33f * duration));
}

// Height starts fast and the way across starts slowly: after half the time the piece has covered
// about 71% of the height and 29% of the width.
Sequence Anim_ArcUp(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    return arc(s, t, destination, duration, Ease::InSine, Ease::OutSine);
}

Sequence Anim_ArcDown(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    return arc(s, t, destination, duration, Ease::OutSine, Ease::InSine);
}

// Cubic eases part the axes further than the sines of Anim_ArcDown: after half the time 87.5% of
// the width is done, but only 12.5% of the height.
Sequence Anim_TossUp(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    return curve(s, t, destination, duration, Ease::OutCubic, Ease::InCubic);
}

Sequence Anim_CurveUp(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    return curve(s, t, destination, duration, Ease::Linear, Ease::OutQuad);
}

// Of a piece that has gone nothing is read: its steps keep their time and change nothing.
template <class T> static Ref<T> partOf(const Movable &t) {
    return t.object() ? t.object()->component<T>() : nullptr;
}

// Read while the flight is being built, so earlier steps of the sequence that will move the piece
// are not taken into account.
static glm::vec3 placeOf(const Movable &t) {
    return t.object() ? t.object()->transform().worldPosition() : glm::vec3(0);
}

Sequence Anim_TossArcUp(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    const glm::vec3 from = placeOf(t), to = destination.position();
    // Half way across, and above the destination by a quarter of the distance. From (0, 0) to
    // (300, 400) the distance is 500 and the peak (150, 525). A piece that starts higher than that
    // goes down to its peak.
    const glm::vec3 peak{(from.x + to.x) / 2, to.y + glm::distance(from, to) / 4, 0};
    curve(s, t, peak, 0.5f * duration, Ease::Linear, Ease::OutCirc);
    curve(s, t, destination, 0.5f * duration, Ease::Linear, Ease::InCirc);
    // Joined to the second leg, so the fade begins at the peak and is over after 0.8 of the
    // duration, before the piece lands. An image goes before a group; with neither, the piece
    // stays visible.
    if (const auto image = partOf<Image>(t))
        s.join(fade(image, 0, 0.3f * duration).ease(Ease::Linear));
    else if (const auto group = partOf<CanvasGroup>(t))
        s.join(fade(group, 0, 0.3f * duration).ease(Ease::Linear));
    return s;
}

Sequence Anim_SlideFade(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    s.append(Fly(t, destination, duration)).join(scale(t, 1.3f, duration / 3));
    // The tint goes to transparent black, so an image darkens as it vanishes, while a group only
    // loses its opacity.
    if (const auto image = partOf<Image>(t))
        s.join(tint(image, {0, 0, 0, 0}, duration / 3));
    else if (const auto group = partOf<CanvasGroup>(t))
        s.join(fade(group, 0, duration / 3));
    return s;
}

// --- Out, across and away ---

Sequence Anim_LiftMovePlace(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    // Relative, so 1 is added to the scale: a piece at 1 grows to 2 before it moves.
    return s.append(scale(t, 1, 0.33f * duration).relative())
        .append(Fly(t, destination, 0.33f * duration))
        .append(scale(t, 0, 0.1f * duration));
}

static void scatter(Sequence &s, const Movable &t, float duration) {
    const glm::vec3 drift{within(75), within(75), 0};
    s.append(scale(t, 1.2f, 0.33f * duration)).join(moveWorld(t, drift, 0.33f * duration).relative());
}

static Sequence shrinkAway(Sequence &s, const Movable &t, float duration) {
    // The turn back to upright is inserted at the start of the sequence and lasts the full
    // duration, beside the other steps. In Anim_BurstSuck the piece has shrunk at 0.76 of the
    // duration, but the sequence lasts until the turn is done.
    return s.append(scale(t, 0, 0.1f * duration)).insert(0, rotate(t, {0, 0, 0}, duration));
}

static Tween fadeAsGroup(const Movable &t, float duration) {
    // The group is put on the piece when the flight is built, not when the fade begins.
    return fade(t.object() ? t.object()->add<CanvasGroup>() : nullptr, 0, duration);
}

Sequence Anim_BurstSuck(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    scatter(s, t, duration);
    Anim_SimpleMove(s, t, destination, duration);
    return shrinkAway(s, t, duration);
}

Sequence Anim_BurstSuckFade(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    scatter(s, t, duration);
    // The fade starts with the move at 0.33 and takes a full duration, so the shrinking that is
    // appended next waits until 1.33 and ends at 1.43.
    Anim_SimpleMove(s, t, destination, duration).join(fadeAsGroup(t, duration));
    return shrinkAway(s, t, duration);
}

Sequence Anim_BurstFade(Sequence s, const Movable &t, const ScreenPosition &, float duration) {
    scatter(s, t, duration);
    // Joined to the scatter, the fade starts at once and ends at 1.0; the shrinking after it is no
    // longer seen.
    s.join(fadeAsGroup(t, duration));
    return shrinkAway(s, t, duration);
}

// --- Popping and whirling ---

static Tween whirl(const Movable &t, float seconds) {
    // 1080 degrees are three whole turns about the y axis; the random parts leave the piece tilted
    // by up to 45 degrees on each axis.
    return rotateFully(t, {within(45), 1080 + within(45), within(45)}, seconds).ease(Ease::OutCirc);
}

Sequence Anim_PopFly(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    const float pop = 0.66f * duration, fly = 0.33f * duration;
    // A fixed place worked out from where the piece is now, with z set to 0, unlike the relative
    // drifts of the 3D flights.
    const glm::vec3 from = placeOf(t), beside{from.x + within(1.5f), from.y + within(1.5f), 0};
    return s.append(moveWorld(t, beside, pop).ease(Ease::OutCirc))
        .join(scale(t, 1.75f, pop).ease(Ease::OutCirc))
        .join(rotate(t, {0, 0, Helpers::Random(-20, 20)}, pop).ease(Ease::OutCirc))
        .append(Fly(t, destination, fly).ease(Ease::InCirc))
        .join(scale(t, 0.5f, fly).ease(Ease::InCirc));
}

Sequence Anim_PopFly3D(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    const float pop = 0.66f * duration, fly = 0.33f * duration;
    const glm::vec3 drift{Helpers::RandomFloat(-2.5f, 5), within(2.5f), -5};
    // A step without length: the piece becomes small when the sequence gets here, not while it is
    // being built.
    return s.append(scale(t, 0.25f, 0))
        .append(moveWorld(t, drift, pop).relative().ease(Ease::OutCirc))
        .join(whirl(t, pop))
        .append(Fly(t, destination, fly).ease(Ease::InQuad))
        .join(rotate(t, {0, 0, 0}, fly).ease(Ease::InQuad));
}

Sequence Anim_PopFly3D_Mild(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    const float half = 0.5f * duration;
    // Depth has a time of its own, so the axes move separately. It is done at 0.25 of the
    // duration, but the flight home waits for the turns and the drift, which end at 0.5.
    s.append(scale(t, 0.25f, 0))
        .append(moveWorldZ(t, Helpers::RandomFloat(-5, -2.5f), 0.25f * duration).relative())
        .join(rotateFully(t, {0, 720, 0}, half))
        .join(moveWorldX(t, within(2.5f), half).relative())
        .join(moveWorldY(t, within(2.5f), half).relative());
    // Linear on both axes gives a straight line on the screen, while depth catches up late.
    return curve(s, t, destination, half, Ease::Linear, Ease::Linear)
        .join(flyZ(t, destination, half).ease(Ease::InQuad));
}

Sequence Anim_FountainFly3D(Sequence s, const Movable &t, const ScreenPosition &destination, float duration) {
    // Up by 2.5, then down by 10, so the bounce ends 7.5 below the start at 0.7 of the duration.
    // The whirl inserted beside it lasts until 1.0, and so the wait ends at 1.1 and the flight at
    // 1.3.
    return s.append(moveWorldY(t, 2.5f, 0.2f * duration).relative().ease(Ease::OutSine))
        .append(moveWorldY(t, -10, 0.5f * duration).relative().ease(Ease::OutBounce))
        .insert(0, moveWorldX(t, within(2.5f), 0.7f * duration).relative().ease(Ease::OutCirc))
        .insert(0, whirl(t, duration))
        .wait(0.1f * duration)
        .append(Fly(t, destination, 0.2f * duration).ease(Ease::OutSine))
        .join(scale(t, 0, 0.2f * duration).ease(Ease::InSine));
}

} // namespace ABAnimation
