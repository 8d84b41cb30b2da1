#include "game/views/SharedCard.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedCard, MonoStateMachine) {}

Ref<SharedCard> SharedCard::Make(Suit, int, bool) {
    return {};
}
void SharedCard::setFlip(bool) {}
void SharedCard::updateCardValue(const NumSuit &) {}
void SharedCard::setOverlay(const Object &) {}
void SharedCard::setGreyedOut(bool) {}
void SharedCard::setScale(bool) {}
void SharedCard::setContainer(const Object &) {}
void SharedCard::setColor(const Colour &) {}
std::string SharedCard::inWords() const {
    return {};
}
