#pragma once

#include "postgame/payouts/ChickletMLToken.h"
#include "ui/binding/IDispatchInterceptor.h"

// A list's cell for a row with a column "payout". It shows the first amount of that: "sprite", and "amount" as "x5".
class ChickletMLTokenReward : public ChickletMLToken, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;
};
