#pragma once

#include "data/player/CollectionItem.h"
#include "engine/object/Component.h"

// Gathers what one game has brought the player.
// Stand-in: it keeps nothing.
class RewardManager : public engine::Component {
    REGISTERED;

public:
    void gotCollectionItem(const CollectionItem & /*item*/) {}
};
