#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// A list's cell for a place in a ranking. It hands the first token of the row's "payout" to its receivers as "reward".
class ChickletRewardPlacements : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;
};
