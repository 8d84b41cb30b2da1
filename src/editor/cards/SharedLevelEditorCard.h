#pragma once

#include "core/states/MonoStateMachine.h"

namespace engine {
class Text;
}
class Card;
class CardStack;

enum class CardState { Selected, Idle, Error };

// The view of one card on the level editor's table. Unlike the game's it shows rank, suit and z-index from either side.
// Only its root and "buttonRotate" take taps.
class SharedLevelEditorCard : public MonoStateMachine {
    REGISTERED;

public:
    // Its own look.
    struct StateIdle : MonoState {};
    struct StateSelected : MonoState {};
    struct StateError : MonoState {};
    // Facing.
    struct StateFront : MonoState {};
    struct StateBack : MonoState {};
    // Suit.
    struct StateDiamonds : MonoState {};
    struct StateClubs : MonoState {};
    struct StateHearts : MonoState {};
    struct StateSpades : MonoState {};
    struct StateRandom : MonoState {};
    // Trap.
    struct StateNone : MonoState {};
    struct StateIncrementUp : MonoState {};
    struct StateIncrementDown : MonoState {};
    struct StateKey : MonoState {};
    struct StateLock : MonoState {};
    struct StateDoublePlay : MonoState {};

    // `startPos` is a point of the screen with `worldPosition`, and otherwise one of the table.
    static engine::Ref<SharedLevelEditorCard> Make(const std::shared_ptr<Card> &card, glm::vec3 startPos,
                                                   bool worldPosition);
    static std::string RankText(int cardNum); // "?", "A", "2" … "K"

    std::shared_ptr<Card> card() const { return _card.lock(); }
    std::shared_ptr<CardStack> stack() const { return _stack.lock(); }

    void updateCardNum(int cardNum);
    // An unknown suit or trap changes nothing.
    void updateSuitNum(int suit);
    void updateTrap(int trap);
    void updateFlip(bool faceDown);
    void setChestIcon(bool active);
    void updateZIndex(int zIndex);
    void setSelected(CardState state);
    CardState getState() const { return _look; }

private:
    void make(const std::shared_ptr<Card> &card, glm::vec3 startPos, bool worldPosition);
    void tapRotate();

    engine::Ref<engine::Text> _cardNumText;
    engine::Ref<engine::Text> _largeNumText; // on the front only
    engine::Ref<engine::Text> _zIndexText;
    engine::Ref<MonoStateMachine> _suitDisplayStateMachine;
    engine::Ref<MonoStateMachine> _facingStateMachine;
    engine::Ref<MonoStateMachine> _trapStateMachine;
    Object _chestImage;
    std::weak_ptr<CardStack> _stack;
    std::weak_ptr<Card> _card;
    CardState _look = CardState::Idle;
};
