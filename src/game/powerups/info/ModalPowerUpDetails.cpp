#include "game/powerups/info/ModalPowerUpDetails.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "engine/object/Register.h"
#include "social/referrals/SharedReferralRewardShopTile.h"

using namespace engine;

REGISTER(ModalPowerUpDetails, StackableModal) {
    field("_getMoreTray", &ModalPowerUpDetails::_getMoreTray).required();
    method("Make", &ModalPowerUpDetails::Make);
}

Ref<ModalPowerUpDetails> ModalPowerUpDetails::Make() {
    const ValueMap data{{"offers", Helpers::settingDictionary("powerup_offers")}};
    const auto modal = open<ModalPowerUpDetails>("modal/modalPowerUpDetails", data);
    if (Helpers::settingBool("powerup_referral_chicklet"))
        Game::WaitOneFrame([modal] {
            if (modal)
                modal->addReferal();
        });
    return modal;
}

void ModalPowerUpDetails::addReferal() {
    SceneObject &tile = SharedReferralRewardShopTile::Make()->object();
    tile.setParent(_getMoreTray, false);
    tile.transform().setScale(1);
}
