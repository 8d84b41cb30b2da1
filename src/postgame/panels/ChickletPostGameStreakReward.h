#pragma once

#include "postgame/payouts/ChickletMLToken.h"

// One reward in the ring of `SharedPostGameStreakReward`. The cell is a spoke that the panel turns; the token at its
// end stays upright.
class ChickletPostGameStreakReward : public ChickletMLToken {
    REGISTERED;

public:
    void setToken(const std::shared_ptr<MarrowenMLLeaf> &token) override;
    // The token flies to the ring's middle and shrinks away. The callback may be null.
    void animateRewardIn(float delay, Callback callback);

    void lateUpdate() override;

private:
    void checkToken();
    void setCardSprite();

    Object _mlToken;
};
