#pragma once

#include "engine/object/SceneObject.h"

#include <memory>

class MonoTray;
class PlayCard;

// Flies an item of a collection from the power-up panel onto a card of the table, where it stays as a
// `ChickletCollectionCardReward`. The distributor goes when the item has landed.
class SharedCollectionDistribute : public engine::Component {
    REGISTERED;

public:
    // The item is a row of "collection_items", and starts where `parent` is.
    static engine::Ref<SharedCollectionDistribute> Make(int itemID, const std::shared_ptr<PlayCard> &card,
                                                        const engine::Ref<engine::SceneObject> &parent);

    void started() override { animateItem(); }

private:
    void animateItem();
    void finish() { object().destroy(); }

    engine::Ref<MonoTray> _rewardDisplay;
    int _itemID = 0;
    std::weak_ptr<PlayCard> _card;
    engine::Ref<engine::SceneObject> _parent;
};
