#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// The prize for one goal of one player who was brought. A tap claims it when it is ready, and otherwise tells the goal.
// Its data is the row of "referral_rewards" with "status", and that player's id as "who".
class ChickletReferredPersonPrize : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    enum class Status { NotReady, Ready, Collected };

    TieInDataSource process(TieInDataSource data) override;
    void tapMe();

private:
    struct StateNotReached : MonoState {};
    struct StateReached : MonoState {};
    struct StateClaimed : MonoState {};

    void claim(const TieInDataSource &goal);

    bool _claiming = false;
};
