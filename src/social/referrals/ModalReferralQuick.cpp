/*
 * Opens a small dialog with the sum of all goals' payouts, and shares an invitation from it. The
 * payout goes in as a value when the dialog opens, so it isn't updated later.
 */
#include "social/referrals/ModalReferralQuick.h"

#include "engine/object/Register.h"
#include "platform/signin/AuthenticationFacebook.h"
#include "social/network/ShareableMoments.h"
#include "social/referrals/ReferralGoals.h"

using namespace engine;

REGISTER(ModalReferralQuick, MonoModal) {
    method("Make", &ModalReferralQuick::Make);
    method("tapShare", &ModalReferralQuick::tapShare);
}

Ref<ModalReferralQuick> ModalReferralQuick::Make() {
    // Sharing from here needs the social network, so without a connection there is no dialog, and
    // callers must expect null.
    if (!PublishingEngine::AuthenticationFacebook::Connected())
        return nullptr;
    return open<ModalReferralQuick>("modal/modalReferralQuick",
                                    ValueMap{{"payout", Value::of(ReferralGoals::totalPayout())}});
}

void ModalReferralQuick::tapShare() {
    constexpr int invitation = 1, noRow = -1;
    ShareableMoments::Share(invitation, noRow);
}
