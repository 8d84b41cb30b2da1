#pragma once

#include "postgame/payouts/ChickletMLToken.h"

// A reward that lies on a card of the table. When the card is played, its rewards leave one after another: points and
// collection items fly to the score and count when they arrive, and everything else flies to the streak bar,
// or from the fire-mode card to its own receiver.
class ChickletMLTokenCardReward : public ChickletMLToken {
    REGISTERED;

public:
    // Waits `speed` seconds for each reward before it on the card.
    void aToB(Callback callback, float speed) override;

private:
    void animateOut();
    Callback credit() const;

    Object _spriteObj;
    Callback _callback;
};
