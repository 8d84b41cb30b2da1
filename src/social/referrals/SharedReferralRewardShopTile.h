#pragma once

#include "engine/object/SceneObject.h"

// A tile among the shop's offers that shows the reward for bringing a friend. The caller gives it its parent.
// Stand-in: it has no looks, and leads nowhere.
class SharedReferralRewardShopTile : public engine::Component {
    REGISTERED;

public:
    static engine::Ref<SharedReferralRewardShopTile> Make();
};
