#pragma once

#include "engine/object/SceneObject.h"

class MLDisplay;

// A tile among the shop's offers that shows the reward for bringing a friend, and leads to `ModalReferrals`. The caller
// gives it its parent.
class SharedReferralRewardShopTile : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedReferralRewardShopTile> Make();

    void tapFree();

private:
    engine::Ref<MLDisplay> _display;
};
