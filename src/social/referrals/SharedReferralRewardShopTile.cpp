#include "social/referrals/SharedReferralRewardShopTile.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedReferralRewardShopTile, Component) {}

Ref<SharedReferralRewardShopTile> SharedReferralRewardShopTile::Make() {
    return SceneObject::make("sharedReferralRewardShopTile")->add<SharedReferralRewardShopTile>();
}
