#pragma once

#include "core/states/MonoStateMachine.h"
#include "engine/motion/Sequence.h"

namespace engine {
class Button;
class CanvasGroup;
class Text;
} // namespace engine

class DrawPile;
class NumSuit;
class PowerupCounterController;
class SharedPlayPile;
class StreakManager;

// The draw pile as the player sees it: a stack of at most nine backs with the count on top. When it has run out during
// play, it offers extra cards and a sign to leave by.
class SharedDeckArea : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedDeckArea> Make();

    void addListeners();
    void removeListeners() { _listeners.clear(); }

    void tapFaceDown();
    void tapBuyCards() { onExtraCards.raise(); }
    void tapLeave();
    // Holds the stack back, and lets it go. It also rests after each tap, and while a wild card lies on the pile.
    void disableDrawButton();
    void enableDrawButton();

    // The top card of the stack, and the place of the next one that comes onto it.
    Object faceDownTransform() const;
    Object nextFaceDownTransform() const;

    void updateCardCount();
    void addCardCounter();
    void retractLeaveArea();
    void playShakeAnimation();
    void rotateBack();
    // The callbacks may be empty.
    void animateIn(std::function<void()> callback);
    void animateOut(std::function<void()> callback);

    engine::Event<> onFlipEvent;  // a tap on the stack
    engine::Event<> onExtraCards; // the player wants to buy some

private:
    struct StateCards;
    struct StateBuy;
    struct StateEmpty : MonoState {};

    void make();
    void setupCards();
    void cardDrawn(const NumSuit &card);
    void lookForWild();
    void updateDrawButton();
    void openBuyArea();
    void fanExtraCards();
    void popLeaveSign();
    void updateExtraCardDisplay();
    void inPostGame();

    Object _stack;
    engine::Ref<engine::Button> _drawButton;
    engine::Ref<engine::Text> _faceDownText; // its parent moves with the top card
    Object _cardCounter;
    float _pileXOffset = 3;
    float _pileYOffset = 2;
    engine::Ref<engine::CanvasGroup> _buyArea;
    std::vector<Object> _extraCards;
    std::vector<Object> _extraCardsInitialTransform; // for each of them a sibling that marks where it rests
    std::vector<Object> _extraCardsFinalTransform;   // and one for its place in the fan
    engine::Ref<PowerupCounterController> _extraCardsController;
    engine::Ref<engine::Text> _extraCardsText;
    engine::Ref<engine::Button> _buyMoreButton;
    Object _leaveSign;
    Object _leaveSignInitialRotation;
    Object _leaveSignFinalRotation;
    engine::Ref<engine::Button> _leaveButton;

    std::weak_ptr<DrawPile> _drawPile;
    engine::Ref<SharedPlayPile> _sharedPlayPile;
    engine::Ref<StreakManager> _streakManager;
    std::vector<engine::Subscription> _listeners;
    std::vector<Object> _faceDownTransforms; // from the bottom up; those above `_pileIndex` are hidden
    std::size_t _pileIndex = 0;
    engine::Sequence _shake;
    Object _shaken;
    engine::Sequence _buyAreaMoves;
    bool _justTapped = false;
    bool _wildOnPile = false;
    bool _heldBack = false;
    bool postGame = false;
};
