/*
 * Drives the look of one card on the editor's table. Make creates the view, and make ties it to
 * its card and gives it a starting look: idle, face up, trap 0. From then on the update methods
 * push single values in. The view doesn't fetch them from the card, so whoever changes the card
 * must call the matching one. Suit, facing and trap each have a child state machine that is sent
 * states registered on this class, while selection uses the view's own machine. Card and stack are
 * held weakly, so the view keeps neither alive.
 */
#include "editor/cards/SharedLevelEditorCard.h"

#include "contract/Trap.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "editor/cards/CardStack.h"
#include "editor/table/LevelEditorManager.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "game/cards/NumSuit.h"
#include "game/views/SharedPlayArea.h"

using namespace engine;

REGISTER(SharedLevelEditorCard, MonoStateMachine) {
    field("_cardNumText", &SharedLevelEditorCard::_cardNumText).required();
    field("_largeNumText", &SharedLevelEditorCard::_largeNumText).required();
    field("_zIndexText", &SharedLevelEditorCard::_zIndexText).required();
    field("_suitDisplayStateMachine", &SharedLevelEditorCard::_suitDisplayStateMachine).required();
    field("_facingStateMachine", &SharedLevelEditorCard::_facingStateMachine).required();
    field("_trapStateMachine", &SharedLevelEditorCard::_trapStateMachine).required();
    field("_chestImage", &SharedLevelEditorCard::_chestImage).required();
    method("tapRotate", &SharedLevelEditorCard::tapRotate);
    state<StateIdle>("StateIdle");
    state<StateSelected>("StateSelected");
    state<StateError>("StateError");
    state<StateFront>("StateFront");
    state<StateBack>("StateBack");
    state<StateDiamonds>("StateDiamonds");
    state<StateClubs>("StateClubs");
    state<StateHearts>("StateHearts");
    state<StateSpades>("StateSpades");
    state<StateRandom>("StateRandom");
    state<StateNone>("StateNone");
    state<StateIncrementUp>("StateIncrementUp");
    state<StateIncrementDown>("StateIncrementDown");
    state<StateKey>("StateKey");
    state<StateLock>("StateLock");
    state<StateDoublePlay>("StateDoublePlay");
}

// Enters the state at that place of the list, if there is one.
template <class... States> static void toStateAt(MonoStateMachine &machine, int place) {
    // The order of the type arguments is the whole mapping: they must be listed as the caller's
    // numbers run from 0.
    const std::array states{&ClassInfo::of<States>()...};
    if (place >= 0 && place < std::ssize(states))
        machine.toState(*states[std::size_t(place)]);
}

Ref<SharedLevelEditorCard> SharedLevelEditorCard::Make(const std::shared_ptr<Card> &card, glm::vec3 startPos,
                                                       bool worldPosition) {
    const auto view = Helpers::create<SharedLevelEditorCard>("shared/sharedLevelEditorStack");
    view->make(card, startPos, worldPosition);
    return view;
}

void SharedLevelEditorCard::make(const std::shared_ptr<Card> &card, glm::vec3 startPos, bool worldPosition) {
    _card = card;
    // Read from the card once, so the card must already be in its stack for tapRotate to find it.
    _stack = card->stack();
    // Entered directly, because _look starts as Idle and setSelected(Idle) would see no change and
    // enter nothing.
    toState<StateIdle>();
    updateFlip(false);
    updateTrap(0);
    SceneObject &table = Game::Context<LevelEditorManager>()->playArea()->object();
    // The parent comes first, since the position set next counts in the table's space.
    object().setParent(&table, false);
    object().transform().setLocalPosition(worldPosition ? table.transform().toLocal(startPos) : startPos);
}

std::string SharedLevelEditorCard::RankText(int cardNum) {
    switch (cardNum) {
    case 0:
        return "?";
    case 1:
        return "A";
    case 11:
        return "J";
    case 12:
        return "Q";
    case 13:
        return "K";
    default:
        return std::to_string(cardNum);
    }
}

void SharedLevelEditorCard::updateCardNum(int cardNum) {
    _cardNumText->setText(RankText(cardNum));
    _largeNumText->setText(RankText(cardNum));
}

void SharedLevelEditorCard::updateSuitNum(int suit) {
    // toStateAt would ignore an unknown suit by itself, but the colouring below would still turn
    // the ranks black.
    if (suit < Card::randomSuit || suit > int(Suit::Spades))
        return;
    // The shift lets -1 pick StateRandom at place 0 and 3 pick StateSpades at place 4.
    toStateAt<StateRandom, StateDiamonds, StateClubs, StateHearts, StateSpades>(*_suitDisplayStateMachine, suit + 1);
    const bool isRed = suit == int(Suit::Diamonds) || suit == int(Suit::Hearts);
    const Colour ink = *Colour::parse(suit == Card::randomSuit ? "wood" : isRed ? "suitRed" : "suitBlack");
    _cardNumText->setColour(ink);
    _largeNumText->setColour(ink);
}

void SharedLevelEditorCard::updateTrap(int trap) {
    MonoStateMachine &looks = *_trapStateMachine;
    switch (Trap(trap)) {
    case Trap::None:
        looks.toState<StateNone>();
        break;
    case Trap::BalloonUp:
        looks.toState<StateIncrementUp>();
        break;
    case Trap::BalloonDown:
        looks.toState<StateIncrementDown>();
        break;
    case Trap::Key:
        looks.toState<StateKey>();
        break;
    case Trap::Lock:
        looks.toState<StateLock>();
        break;
    case Trap::Horse:
        looks.toState<StateDoublePlay>();
        break;
    }
}

void SharedLevelEditorCard::updateFlip(bool faceDown) {
    // The bool serves as the place: false is 0, StateFront, and true is 1, StateBack.
    toStateAt<StateFront, StateBack>(*_facingStateMachine, faceDown);
}

void SharedLevelEditorCard::setChestIcon(bool active) {
    _chestImage->setActive(active);
}

void SharedLevelEditorCard::updateZIndex(int zIndex) {
    _zIndexText->setText(std::to_string(zIndex));
}

void SharedLevelEditorCard::setSelected(CardState state) {
    // exchange stores the new look and returns the old one, so a repeated call doesn't enter the
    // state again. The list follows CardState: Selected 0, Idle 1, Error 2.
    if (std::exchange(_look, state) != state)
        toStateAt<StateSelected, StateIdle, StateError>(*this, int(state));
}

void SharedLevelEditorCard::tapRotate() {
    if (const auto turned = stack())
        turned->rotateToMouse();
}
