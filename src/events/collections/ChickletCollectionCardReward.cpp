/*
 * Shows a collection item on a card and, when it is animated out, reports it to the
 * `RewardManager` and pops up its name and picture. `setDisplay` must come first, as it stores the
 * callback that `animateOut` uses up.
 */
#include "events/collections/ChickletCollectionCardReward.h"

#include "core/contexts/Game.h"
#include "core/creation/Content.h"
#include "data/tables/TypeSelect.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "postgame/report/RewardManager.h"
#include "shop/currencies/LocalCoinManager.h"
#include "ui/popups/SharedQuickPopUp.h"

using namespace engine;

REGISTER(ChickletCollectionCardReward, MonoChicklet) {
    field("_image", &ChickletCollectionCardReward::_image).required();
}

void ChickletCollectionCardReward::setDisplay(std::string path, int collectionId, int itemId) {
    _itemPath = std::move(path);
    if (const auto item = TypeSelect::Select("collection_items", itemId))
        _itemName = item->getString("name");
    Helpers::SetContent(_image, _itemPath);
    // The callback keeps its own copy of the ids; without a `RewardManager` the item still
    // animates but is not reported.
    _callback = [rewards = Game::Context<RewardManager>(), item = CollectionItem{collectionId, itemId}] {
        if (rewards)
            rewards->gotCollectionItem(item);
    };
}

void ChickletCollectionCardReward::animateOut() {
    // Emptied before it is run, so that a second call returns below and cannot report the item
    // twice.
    const auto find = std::exchange(_callback, nullptr);
    if (!find)
        return;
    find();
    SharedQuickPopUp::Make(object().transform().worldPosition(), 40, 1, 2, true, _itemName, _itemPath,
                           SharedQuickPopUp::ColoredText::Green, LocalCoinManager::Awaited([] {}));
    scale(_image, 0, 0.15f);
}
