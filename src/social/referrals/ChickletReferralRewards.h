#pragma once

#include "ui/lists/MonoChicklet.h"

// One goal in `ModalReferralRewards`. Its receivers show the row of "referral_rewards" as it is.
class ChickletReferralRewards : public MonoChicklet {
    REGISTERED;
};
