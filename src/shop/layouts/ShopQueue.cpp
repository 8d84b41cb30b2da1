/*
 * Shows a single entry at a time and hides the one before. `fill` forgets the old entry first,
 * since `moveOn` returns early while the offer in front is usable.
 */
#include "shop/layouts/ShopQueue.h"

#include "data/rows/Reading.h"
#include "engine/device/Preferences.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ShopQueue, ShopSpotlight) {
    field("_cycle", &ShopQueue::_cycle);
    field("_listenForItems", &ShopQueue::_listenForItems);
}

void ShopQueue::fill() {
    _active = {};
    moveOn();
    if (_data.has("_cycle"))
        _cycle = reading::integer(_data["_cycle"]) == 1;
}

void ShopQueue::moveOn() {
    if (_active.offer && _active.isUsable()) // it has come back meanwhile
        return;
    if (const Cell shown = cellOf(_active))
        shown->setActive(false);
    const std::string key = "itemIndex_" + convert::toText(_data["_row_id"]);
    const auto next = usableFrom(_cycle ? Preferences::integer(key) : _index, 1);
    if (!next)
        return onNoShopItemsAvailable.raise();
    // Stores the place after the shown one: after place 2 of 3 it is 3, which `usableFrom` turns
    // into 0 next time.
    if (_cycle)
        Preferences::set(key, *next + 1);
    bringForward(*next, _listenForItems);
    onItemUpdated.raise();
}
