/*
 * Builds the motions of one card as sequences that the caller can extend or wait for. All the
 * tosses end in one overload, which lifts the card to the topmost layer as soon as the sequence is
 * built, while `slideTo` leaves the layer alone. A toss doesn't change the card's parent;
 * `restInSlot` does that afterwards.
 */
#include "postgame/minigames/PhaseOneCard.h"

#include "engine/draw/CanvasGroup.h"
#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "ui/animation/ABAnimation.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/effects/GlintSparkleAnimation.h"
#include "ui/sound/SoundPlayer.h"

#include <cmath>

using namespace engine;

namespace {

constexpr float secondsOfToss = 0.5f;

} // namespace

REGISTER(PhaseOneCard, Component) {
    field("_floating", &PhaseOneCard::_floating);
    field("_choosable", &PhaseOneCard::_choosable);
    field("_button", &PhaseOneCard::_button).required();
    field("_glint", &PhaseOneCard::_glint).required();
}

Sequence PhaseOneCard::tossToFloat() {
    return toss(_floating, secondsOfToss, true);
}

Sequence PhaseOneCard::tossToSlot() {
    return toss(_choosable, secondsOfToss, true);
}

Sequence PhaseOneCard::toss(const Object &place, float seconds, bool spins) {
    return toss(place, place, seconds, spins);
}

Sequence PhaseOneCard::toss(const Object &place, const Object &sizeOf, float seconds, bool spins) {
    TransformExtensions::SetCanvasLayer(object(), CanvasManager::Layer::TopMost, true);
    Sequence flight = ABAnimation::Anim_TossUp(Sequence::make(), this, place, seconds);
    flight.insert(0, scale(this, scaleAt(sizeOf), seconds));
    if (spins) {
        // The remainder is the shorter way round, from -180 to 180, so three full turns plus it
        // end at the place's angle. From 350 to 10 it is 20: 350 + 1080 + 20 = 1450, which is 10
        // again.
        const float turn = std::remainder(place->transform().angle() - object().transform().angle(), 360.0f);
        flight.insert(0, spin(this, 1080 + turn, seconds).ease(Ease::Linear));
    }
    return flight;
}

Sequence PhaseOneCard::slideTo(const Object &place, float seconds) {
    // Takes 0.2 s longer than `seconds`, since the tilt comes before the flight.
    return Sequence::make()
        .append(rotate(this, {0, 0, 15}, 0.2f))
        .append(ABAnimation::Fly(this, place, seconds).ease(Ease::InQuad))
        .join(scale(this, scaleAt(place), seconds))
        .join(rotate(this, place->transform().localAngles(), seconds));
}

float PhaseOneCard::scaleAt(const Object &place) const {
    // A place 150 wide and a card 300 wide give 0.5.
    return place->transform().rect().width / object().transform().rect().width;
}

void PhaseOneCard::glint(std::function<void()> callback) {
    SoundPlayer::PlaySound("Generic/Rise06");
    _glint->setCallback(std::move(callback));
    _glint->animateSparkle();
}

void PhaseOneCard::restInSlot() {
    Transform &place = object().transform();
    // The parent comes first, as the local values below count from it.
    object().setParent(_choosable);
    place.setLocalPosition({0, 0, 0});
    place.setAngle(0);
    place.setScale(scaleAt(_choosable));
}

void PhaseOneCard::setPickable(bool pickable) {
    _button->setInteractable(pickable);
    object().component<CanvasGroup>()->setBlocksTaps(pickable);
}
