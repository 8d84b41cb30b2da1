#include "game/views/SharedPlayCard.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedPlayCard, MonoStateMachine) {}

Ref<SharedPlayCard> SharedPlayCard::Make(int, Suit, glm::vec3, bool, const Ref<PlayCard> &, int) {
    return {};
}
Ref<SceneObject> SharedPlayCard::doublePlayTransform() const {
    return {};
}
void SharedPlayCard::playShakeAnimation() {}
void SharedPlayCard::playPocketPowerAnimation() {}
void SharedPlayCard::addCoin() {}
void SharedPlayCard::addChest() {}
void SharedPlayCard::setStampedeMode() {}
void SharedPlayCard::doubleXpReachedCard() {}
void SharedPlayCard::animateUnlock() {}
void SharedPlayCard::animateDoublePlay() {}
void SharedPlayCard::destroyHorse() {}
void SharedPlayCard::resetHorse() {}
void SharedPlayCard::StateIncrementable::wasPlayed() {}
void SharedPlayCard::updateCard(const NumSuit &) {}
void SharedPlayCard::flip(bool) {}
void SharedPlayCard::pointerDown(PointerEvent &) {}
void SharedPlayCard::pointerClick(PointerEvent &) {}
void SharedPlayCard::playKeyAnimation(const std::vector<Object> &, Callback, Callback) {}
void SharedPlayCard::playPlayAnimation(glm::vec3, Callback, Callback) {}
void SharedPlayCard::playShotAnimation(Callback, Callback) {}
void SharedPlayCard::playClearAnimation(Callback) {}
