/*
 * Keeps a card's values and its view in step: the setters here store a value and pass it to the
 * view at once. Place and angle aren't stored but read from the view's transform, so they can be
 * asked for only while the view exists. `SortOrderManager` is given the card at the end of `Make`
 * and loses it in `destroy`.
 */
#include "editor/cards/Card.h"

#include "core/contexts/Game.h"
#include "editor/cards/CardStack.h"
#include "editor/cards/SharedLevelEditorCard.h"
#include "editor/cards/SortOrderManager.h"

#include <cmath>

std::shared_ptr<Card> Card::Make(int id, const std::shared_ptr<CardStack> &stack, glm::vec3 startPos, int z,
                                 int cardNumber, int suit, bool worldPosition, bool flipped) {
    const auto card = std::make_shared<Card>();
    card->_id = id;
    card->_stack = stack;
    card->_stackId = stack->id();
    // The setters below write to the view, and `setZIndex` also calls the manager, so both
    // references must be set before them.
    card->_sortManager = Game::Context<SortOrderManager>();
    card->_sharedStack = SharedLevelEditorCard::Make(card, startPos, worldPosition);
    card->setCardNum(cardNumber);
    card->setSuitNum(suit);
    card->setZIndex(z);
    if (flipped)
        card->flip();
    card->_sortManager->addCard(card);
    return card;
}

void Card::setCardNum(int cardNum) {
    _cardNum = cardNum;
    _sharedStack->updateCardNum(cardNum);
}

void Card::setSuitNum(int suitNum) {
    _suitNum = suitNum;
    _sharedStack->updateSuitNum(suitNum);
}

void Card::setZIndex(int zIndex) {
    _zIndex = zIndex;
    _sharedStack->updateZIndex(zIndex);
    _sortManager->sortCards();
}

void Card::setChest(bool chest) {
    _chest = chest;
    _sharedStack->setChestIcon(chest);
}

void Card::setTrapId(int trapId) {
    _trapId = trapId;
    _sharedStack->updateTrap(trapId);
}

bool Card::flip() {
    _flipped = !_flipped;
    _sharedStack->updateFlip(_flipped);
    return _flipped;
}

engine::Transform &Card::transform() const {
    return _sharedStack->object().transform();
}

glm::vec3 Card::localPosition() const {
    return transform().localPosition();
}

int Card::rotation() const {
    // The fraction is dropped before the remainder is taken: 359.7 gives 359, and 360 gives 0.
    return int(transform().angle()) % 360;
}

CardOutline Card::outline() const {
    const glm::vec3 place = localPosition();
    // Rounds to whole units, halves to the even one: 12.5 becomes 12 and 13.5 becomes 14.
    return {{std::nearbyint(place.x), std::nearbyint(place.y)}, rotation()};
}

void Card::destroy() {
    if (_sharedStack)
        _sharedStack->object().destroy();
    if (_sortManager)
        _sortManager->removeCard(*this);
}
