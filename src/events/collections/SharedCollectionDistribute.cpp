/*
 * Creates a distributor, places an item's cell at the parent's position and hands it to the card,
 * which reports the landing. The order matters: `Make` fills the fields after creation, and
 * `started` then reads them through `animateItem`.
 */
#include "events/collections/SharedCollectionDistribute.h"

#include "core/creation/Creation.h"
#include "core/values/Chance.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "events/collections/ChickletCollectionCardReward.h"
#include "game/cards/PlayCard.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/MonoTray.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;
using Self = SharedCollectionDistribute;

REGISTER(SharedCollectionDistribute, Component) {
    field("_rewardDisplay", &Self::_rewardDisplay).required();
}

Ref<Self> Self::Make(int itemID, const std::shared_ptr<PlayCard> &card, const Ref<SceneObject> &parent) {
    const auto distributor = Helpers::create<Self>("shared/sharedCollectionDistribute");
    TransformExtensions::SetCanvasLayer(distributor->object(), CanvasManager::Layer::UI);
    distributor->_itemID = itemID;
    // Held weakly, so a waiting distributor does not keep the card alive.
    distributor->_card = card;
    distributor->_parent = parent;
    return distributor;
}

void Self::animateItem() {
    const auto item = TypeSelect::Select("collection_items", _itemID);
    const auto card = _card.lock();
    // Without the row or the card there is nothing to fly, and the distributor removes itself at
    // once.
    if (!item || !card)
        return finish();
    const auto cell = _rewardDisplay->addDefaultChicklet();
    cell->component<ChickletCollectionCardReward>()->setDisplay(item->getString("sprite"),
                                                                item->getInt("collection_id"), _itemID);
    // Size and position are set before the card takes the cell over, so that the flight begins at
    // the parent.
    cell->transform().setScale(3);
    cell->transform().setWorldPosition(_parent->transform().worldPosition());
    // The reference is checked because the distributor may be destroyed before the item lands.
    const auto landed = [distributor = Ref(this)] {
        if (distributor)
            distributor->finish();
    };
    card->addCollectionItemToPlayArea(cell, landed, Helpers::RandomFloat(0, 0.5f));
    SoundPlayer::PlaySound("Generic/items_popping_up");
}
