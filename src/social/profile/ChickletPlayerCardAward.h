#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// A trophy on the player card, from a row of the shown player's "trophies". A tap tells what it is for.
class ChickletPlayerCardAward : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource trophy) override;
    void tapMe();
};
