/*
 * Holds the cards of one stack and derives their places and angles from the top card,
 * `_cards.front()`. Changes to the step end in `layOut` and changes to the angle in `setRotation`,
 * which both go through all cards again. The pointer arrives in pixels and is converted by
 * `onTable` before it is used as a place. Selection is cached in `_shownSelected` when the
 * selection manager announces a change, and `showLooks` then gives each card its look. The tools
 * that follow the pointer call themselves again frame by frame until their key or press is
 * released or the stack is no longer selected.
 */
#include "editor/cards/CardStack.h"

#include "core/contexts/Game.h"
#include "core/values/Chance.h"
#include "editor/bars/IncrementInputArea.h"
#include "editor/cards/SharedLevelEditorCard.h"
#include "editor/selection/DeadZone.h"
#include "editor/selection/LevelEditorInputManager.h"
#include "editor/selection/SelectionManager.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/input/Input.h"
#include "game/cards/NumSuit.h"
#include "game/views/SharedPlayArea.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/trigonometric.hpp>

using namespace engine;

namespace {

int whole(const ValueMap &record, std::string_view key) {
    return int(Value(record)[key].integer());
}

// Halves go to the even step.
float snapped(float value, int step) {
    // With step 10, 25 goes to 20 and 35 to 40. Step 0 means no snapping, and is caught before it
    // could divide.
    return step == 0 ? value : std::nearbyint(value / float(step)) * float(step);
}

// One step beyond either end leads to the other.
int wrapped(int value, int lowest, int highest) {
    // Not a remainder: in the range 0 to 4, a value of 6 gives 0, not 1.
    return value > highest ? lowest : value < lowest ? highest : value;
}

// Only the first touch counts. One that has just ended or been cancelled is no longer held, so the
// callers turn to the mouse or the keys.
std::optional<glm::vec2> heldPress() {
    const auto &touches = Input::touches();
    if (touches.empty() || touches[0].phase == TouchPhase::Ended || touches[0].phase == TouchPhase::Canceled)
        return std::nullopt;
    return touches[0].position;
}

} // namespace

CardStack::CardStack(int id)
    : _id(id),
      _selectionManager(Game::Context<SelectionManager>()),
      _levelManager(Game::Context<LevelEditorManager>()) {}

std::shared_ptr<CardStack> CardStack::Make(glm::vec3 startPos, int id) {
    // `make_shared` can't reach the private constructor. The stack must be owned by a shared
    // pointer before cards are added, since they are handed one to it.
    const std::shared_ptr<CardStack> stack(new CardStack(id));
    stack->_cards.push_back(Card::Make(stack->cardIds++, stack, startPos, 0, 0, Card::randomSuit, true, false));
    stack->watchSelection();
    return stack;
}

std::shared_ptr<CardStack> CardStack::Make(const std::vector<ValueMap> &cards, const ValueMap &stackInfo) {
    const std::shared_ptr<CardStack> stack(new CardStack(whole(stackInfo, "id")));
    for (const ValueMap &record : cards)
        if (whole(record, "stack") == stack->_id)
            stack->addCard(record);
    if (stack->_cards.empty())
        return nullptr;
    // The top card has the highest z-index and must come first. Cards with equal z-indexes keep
    // the order of their records.
    std::ranges::stable_sort(stack->_cards, std::greater(), &Card::zIndex);
    // The step is only stored here: the cards keep the places from their records until the next
    // `layOut`.
    stack->_offset = {whole(stackInfo, "offsetX"), whole(stackInfo, "offsetY")};
    stack->_acceleration = {whole(stackInfo, "accelerationX"), whole(stackInfo, "accelerationY")};
    stack->_rotationOffset = float(whole(stackInfo, "rotOffset"));
    stack->_rotationAcceleration = whole(stackInfo, "rotAcceleration");
    // Reads the rotation offset and acceleration, so it has to follow them.
    stack->setRotation(float(whole(cards.front(), "rot")));
    stack->_newOrigin = stack->getRect().localPosition();
    stack->watchSelection();
    return stack;
}

void CardStack::addCard(const ValueMap &record) {
    const auto card =
        Card::Make(cardIds++, shared_from_this(), {whole(record, "x"), whole(record, "y"), 0}, whole(record, "z"),
                   whole(record, "cardNum"), record.has("suit") ? whole(record, "suit") : Card::randomSuit, false,
                   whole(record, "face_down") == 1);
    // The presence of the key decides, not its value.
    card->setChest(record.has("chest"));
    card->setCardName(Value(record)["name"].text());
    card->setTrapId(whole(record, "trap"));
    _cards.push_back(card);
}

void CardStack::watchSelection() {
    _selectionWatch = _selectionManager->onSelectionUpdated.add(this, [this] { checkSelected(); });
}

void CardStack::addCard() {
    const Card &last = *_cards.back();
    // A stored stack may have gaps between its z-indexes.
    const int z = std::min(_cards.front()->zIndex() - cardsRemaining(), last.zIndex() - 1);
    _cards.push_back(Card::Make(cardIds++, shared_from_this(), {}, z, 0, Card::randomSuit, false, last.flipped()));
    closeUp();
    _selectedIndex = _cards.size() - 1;
    showLooks();
}

// Each card takes the place and the angle that follow from those of the top card.
void CardStack::closeUp() {
    layOut();
    // The angle is read from the card rather than from `_rotation`, because the top card may be a
    // new one after a removal, or may have been turned by `randomRotation`.
    setRotation(getRect().angle());
}

void CardStack::removeCard() {
    // `card()` and `getRect()` rely on there being at least one card.
    if (_cards.size() == 1)
        return;
    card()->destroy();
    _cards.erase(_cards.begin() + std::ptrdiff_t(_selectedIndex));
    // Closes the gap in the z-indexes: from 5, 4, 3 without the middle card, 5, 4 remains.
    for (std::size_t below = _selectedIndex; below < _cards.size(); ++below)
        _cards[below]->setZIndex(_cards[below]->zIndex() + 1);
    // The index now points to the card that lay beneath the removed one, and the rest moves up. If
    // the lowest card was removed, nothing has to move and the top card is selected.
    if (_selectedIndex < _cards.size())
        closeUp();
    else
        _selectedIndex = 0;
    showLooks();
}

void CardStack::destroy() {
    // Ends the subscription first, so that a later change of selection doesn't reach a stack whose
    // cards are gone.
    _selectionWatch = {};
    for (const auto &card : _cards)
        card->destroy();
}

bool CardStack::isOnTable() const {
    return _cards.front()->view().exists();
}

// --- The selected card ---

void CardStack::setSelectedIndex(int cardId) {
    // Takes a card's id, which differs from its index once cards have been removed or sorted. An
    // unknown id selects the top card.
    const auto found = std::ranges::find(_cards, cardId, &Card::id);
    _selectedIndex = found == _cards.end() ? 0 : std::size_t(found - _cards.begin());
}

void CardStack::incrementSelected(int increment) {
    _selectedIndex = std::size_t(wrapped(int(_selectedIndex) + increment, 0, cardsRemaining() - 1));
    showLooks();
}

int CardStack::incrementCardNum(int increment) {
    updateCardNum(cardNum() + increment);
    return cardNum();
}

void CardStack::updateCardNum(int cardNum) {
    card()->setCardNum(wrapped(cardNum, 0, Rank::King));
}

int CardStack::incrementCardSuit() {
    // The cycle includes the random suit: it follows spades and precedes the first real suit.
    card()->setSuitNum(wrapped(suitNum() + 1, Card::randomSuit, int(Suit::Spades)));
    return suitNum();
}

int CardStack::incrementCardzIndex(int increment) {
    // All cards move by the same amount, so their order within the stack is kept.
    for (const auto &card : _cards)
        card->setZIndex(card->zIndex() + increment);
    return zIndex();
}

bool CardStack::flipSelected() {
    return card()->flip();
}

void CardStack::updateFlip(bool faceDown) {
    if (card()->flipped() != faceDown)
        card()->flip();
}

void CardStack::setChestCard(bool active) {
    // Setting marks the selected card and leaves the marks of the others alone.
    if (active)
        return card()->setChest(true);
    for (const auto &card : _cards)
        card->setChest(false);
}

void CardStack::updateName(const std::string &name) {
    card()->setCardName(name);
}

void CardStack::updateTrap(int trap) {
    card()->setTrapId(trap);
}

// --- Where the cards lie ---

const Transform &CardStack::getRect() const {
    return _cards.front()->transform();
}

glm::vec3 CardStack::stackPosition() const {
    return getRect().worldPosition();
}

glm::vec2 CardStack::onTable(glm::vec2 screenPoint) const {
    return _levelManager->playArea()->object().transform().screenToLocal(screenPoint);
}

void CardStack::setStackPosition(glm::vec2 position) {
    layOut(onTable(position));
}

void CardStack::layOut() {
    layOut(getRect().localPosition());
}

void CardStack::layOut(glm::vec2 start) {
    // Only the top card's place is snapped; the others follow from it by the step and may lie off
    // the grid.
    start = {snapped(start.x, _levelManager->snappingX()), snapped(start.y, _levelManager->snappingY())};
    float i = 0;
    for (const auto &card : _cards) {
        // The step grows by the acceleration from card to card. With an offset of 20 and an
        // acceleration of 5, the cards lie at 0, 25 and 55 from the start.
        card->transform().setLocalPosition({start + _offset * i + _acceleration * (i * (i + 1) / 2), 0});
        ++i;
    }
}

void CardStack::setStep(float &part, float value) {
    part = value;
    layOut();
}

// --- How they are turned ---

void CardStack::setRotation(float rotation) {
    _rotation = rotation;
    float i = 0;
    for (const auto &card : _cards)
        card->transform().setAngle(rotation + (_rotationOffset + float(_rotationAcceleration)) * i++);
}

// A layout holds whole degrees.
void CardStack::setStackDirection(glm::vec2 up) {
    // An angle of 0 points up and angles grow counterclockwise: (-1, 0) gives 90 and (1, 0) gives
    // -90, which becomes 270. A zero vector has no direction, so the angle stays.
    if (up != glm::vec2(0))
        setRotation(std::fmod(std::round(glm::degrees(std::atan2(-up.x, up.y))) + 360, 360.0f));
}

void CardStack::updateRotationOffset(int offset) {
    _rotationOffset = float(offset);
    setRotation(_rotation);
}

void CardStack::incrementRotationOffset(int increment) {
    _rotationOffset += float(increment);
    setRotation(_rotation);
}

void CardStack::updateRotationAcceleration(int acceleration) {
    _rotationAcceleration = acceleration;
    setRotation(_rotation);
}

void CardStack::incrementRotationAcceleration(int increment) {
    updateRotationAcceleration(stepped(_rotationAcceleration, increment));
}

// --- Pointer and keys ---

void CardStack::onDrag(glm::vec2 touchOrigin, glm::vec2 touchPos) {
    if (!std::exchange(_dragging, true)) {
        // Keeps the distance between press and top card, so the stack doesn't jump to the pointer:
        // pressed at 100 with the card at 90, it lies at 120 when the pointer is at 130.
        _dragOffset = touchOrigin - glm::vec2(stackPosition());
        // Keys and alignment may have moved it since it was last dropped.
        if (!isOverDeadZone())
            _newOrigin = getRect().localPosition();
    }
    setStackPosition(touchPos - _dragOffset);
    _deadZone = isOverDeadZone();
    showLooks();
}

void CardStack::onDragEnd() {
    // Cleared before `showLooks`, because `lookOf` puts the look of a drag before that of the
    // selection.
    _dragging = _deadZone = false;
    if (isOverDeadZone())
        layOut(_newOrigin);
    else
        _newOrigin = getRect().localPosition();
    showLooks();
}

bool CardStack::isOverDeadZone() const {
    // Only the top card's rectangle is tested, however far the others fan out. Zones that are gone
    // or inactive don't count.
    return std::ranges::any_of(_levelManager->deadZones(), [&](const Ref<DeadZone> &zone) {
        return zone && zone->object().isActive() &&
               LevelEditorInputManager::RectOverlaps(getRect(), zone->object().transform());
    });
}

void CardStack::handleGuiEvent(const KeyEvent &key) {
    if (key.is("R"))
        rotateToMouse();
    else if (key.is("O"))
        offsetToMouse();
    else if (key.is("Shift+R"))
        randomRotation();
}

glm::vec2 CardStack::wayToPointer() const {
    return onTable(heldPress().value_or(Input::mousePosition())) - glm::vec2(getRect().localPosition());
}

void CardStack::rotateToMouse() {
    if (!isSelected() || !(heldPress() || Input::isKeyHeld("R")))
        return;
    setStackDirection(wayToPointer());
    repeatNextFrame(&CardStack::rotateToMouse, _rotateWaits);
}

void CardStack::offsetToMouse() {
    if (!isSelected() || !Input::isKeyHeld("O"))
        return;
    // Whole units, cut towards zero: -12.7 becomes -12.
    _offset = glm::trunc(wayToPointer());
    layOut();
    repeatNextFrame(&CardStack::offsetToMouse, _offsetWaits);
}

// Once, however often the tool is called meanwhile. The toolbar follows.
void CardStack::repeatNextFrame(void (CardStack::*tool)(), bool &waits) {
    _levelManager->updateDisplay();
    // `waits` refers to a field of this stack; the captured shared pointer keeps the stack, and
    // with it the flag, alive until the next frame.
    if (!std::exchange(waits, true))
        Game::WaitOneFrame([stack = shared_from_this(), tool, &waits] {
            // Cleared before the tool runs. Otherwise the tool's own call to this method would
            // find the flag set, and it would stop after one repetition.
            waits = false;
            std::invoke(tool, stack);
        });
}

void CardStack::randomRotation() {
    if (isSelected())
        for (const auto &card : _cards)
            card->transform().setAngle(float(Helpers::Random(-5, 5)));
}

bool CardStack::isSelected() const {
    // Checking the table first ends a tool that is still waiting for its next frame when the stack
    // is destroyed.
    return isOnTable() && _selectionManager->checkSelected(*this);
}

void CardStack::checkSelected() {
    _shownSelected = isSelected();
    showLooks();
}

CardState CardStack::lookOf(const Card &card) const {
    // During a drag all cards share one look. Otherwise only the selected card of a selected stack
    // stands out.
    if (_dragging)
        return _deadZone ? CardState::Error : CardState::Selected;
    return _shownSelected && &card == this->card().get() ? CardState::Selected : CardState::Idle;
}

void CardStack::showLooks() {
    for (const auto &card : _cards)
        card->view()->setSelected(lookOf(*card));
}
