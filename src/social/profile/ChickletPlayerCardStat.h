#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// A line of the player card: "name", the shown player's "amount" and one's own, "amountYou".
class ChickletPlayerCardStat : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource line) override;
};
