#pragma once

#include "postgame/payouts/ChickletMLToken.h"

// An item in a list of rewards that pop in one after another, as those of a payout do.
class ChickletRewardsPopIn : public ChickletMLToken {
    REGISTERED;
};
