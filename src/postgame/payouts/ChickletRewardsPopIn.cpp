#include "postgame/payouts/ChickletRewardsPopIn.h"

#include "engine/object/Register.h"

REGISTER(ChickletRewardsPopIn, ChickletMLToken) {}
