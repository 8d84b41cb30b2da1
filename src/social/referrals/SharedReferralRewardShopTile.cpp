/*
 * Builds a shop tile, fills its display with the total payout of the referral goals, and opens the
 * referrals dialog on a tap.
 */
#include "social/referrals/SharedReferralRewardShopTile.h"

#include "core/creation/Creation.h"
#include "engine/object/Register.h"
#include "social/referrals/ModalReferrals.h"
#include "social/referrals/ReferralGoals.h"
#include "ui/modals/ModalStack.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

REGISTER(SharedReferralRewardShopTile, Component) {
    field("_display", &SharedReferralRewardShopTile::_display).required();
    method("tapFree", &SharedReferralRewardShopTile::tapFree);
}

Ref<SharedReferralRewardShopTile> SharedReferralRewardShopTile::Make() {
    const auto tile = Helpers::create<SharedReferralRewardShopTile>("shared/sharedReferralRewardShopTile");
    // The total is worked out once, when the tile is made; it does not follow later changes of the
    // table.
    tile->_display->show(ReferralGoals::totalPayout());
    return tile;
}

void SharedReferralRewardShopTile::tapFree() {
    ModalStack::Show(ModalReferrals::Make());
}
