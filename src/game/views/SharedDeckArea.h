#pragma once

#include "core/states/MonoStateMachine.h"

// The draw pile as the player sees it: a stack of at most nine backs with the count on top. When it has run out during
// play, it offers extra cards and a sign to leave by.
class SharedDeckArea : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedDeckArea> Make();

    void addListeners();
    void removeListeners();

    void tapFaceDown();
    void tapBuyCards() { onExtraCards.raise(); }
    void tapLeave();
    void disableDrawButton();
    void enableDrawButton();

    // The top card of the stack, and the place of the next one that comes onto it.
    Object faceDownTransform() const;
    Object nextFaceDownTransform() const;

    void updateCardCount();
    void addCardCounter();
    void retractLeaveArea();
    void playShakeAnimation();
    // The callbacks may be empty.
    void animateIn(std::function<void()> callback);
    void animateOut(std::function<void()> callback);

    engine::Event<> onFlipEvent;  // a tap on the stack
    engine::Event<> onExtraCards; // the player wants to buy some
};
