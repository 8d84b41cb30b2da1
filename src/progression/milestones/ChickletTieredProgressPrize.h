#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

// The mark of one tier on a horizontal progress bar. It stands at the share "maxRequired" / "maxScore" of its parent's
// width, and is the highlighted one when "lastChicklet" is 1.
class ChickletTieredProgressPrize : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource d) override;

private:
    struct StateRed : MonoState {};
    struct StateBlack : MonoState {};
};
