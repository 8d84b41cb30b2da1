#pragma once

#include "engine/object/Component.h"

class MarrowenRowSet;

// Both ends of a referral, on the lobby's context: reports the goals that a player who was brought has reached since
// the last visit, and counts the prizes that wait for a player who brought others.
class ReferralAttribution : public engine::Component {
    REGISTERED;

public:
    int pendingPrizeCount() const { return _pendingPrizes; }
    void started() override;

    engine::Event<int> onPendingPrizeCountChange;

private:
    static void reportGoals();
    void countPrizes(const MarrowenRowSet &referred);

    int _pendingPrizes = 0;
};
