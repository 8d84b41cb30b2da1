/*
 * Registers the cell without any fields, methods or states of its own.
 */
#include "social/referrals/ChickletReferralRewards.h"

#include "engine/object/Register.h"

REGISTER(ChickletReferralRewards, MonoChicklet) {}
