/*
 * Builds the tweens for turning, shaking and spinning a card, and returns them for the caller to
 * chain or kill.
 */
#include "game/views/CardMotion.h"

using namespace engine;

namespace CardMotion {

Sequence turnOver(const Movable &card, float seconds, Owner owner, std::function<void()> atEdge) {
    constexpr float risen = 1.1f;
    // With 0.4 seconds, `atEdge` comes at 0.2, when the width is zero and a change of face goes
    // unseen.
    return Sequence::make()
        .append(scale(card, {0, risen, 1}, seconds / 2).ease(Ease::InSine))
        .call(std::move(owner), std::move(atEdge))
        .append(scale(card, 1, seconds / 2).ease(Ease::OutSine));
}

Sequence shake(const Movable &card) {
    card.object()->transform().setAngle(6);
    return Sequence::make().append(rotate(card, {0, 0, 0}, 0.04f)).append(shakeRotation(card, 1, {0, 0, 10}));
}

Tween straighten(const Movable &card) {
    return rotate(card, {0, 0, 0}, 0.25f);
}

Tween whirl(const Movable &card, int turns, float seconds) {
    // The nearest way from upright, between -180 and 180. At 370 degrees it is 10, so two turns
    // spin by 710 and end at 1080.
    const float askew = std::remainder(card.object()->transform().angle(), 360.0f);
    return spin(card, 360.0f * float(turns) - askew, seconds).ease(Ease::Linear);
}

} // namespace CardMotion
