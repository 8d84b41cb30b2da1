/*
 * Registers the dialog, which adds no fields or methods to `MonoModal`.
 */
#include "social/referrals/ModalReferralRewards.h"

#include "engine/object/Register.h"

REGISTER(ModalReferralRewards, MonoModal) {}
