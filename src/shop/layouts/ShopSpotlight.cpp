/*
 * Watches the offer in front and calls `moveOn` in the next frame once it stops being available.
 * `_updating` gathers several notices into one call.
 */
#include "shop/layouts/ShopSpotlight.h"

#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "shop/items/ShopItem.h"

using namespace engine;

REGISTER(ShopSpotlight, ShopDisplay) {}

void ShopSpotlight::checkItem() {
    if (_active.isUsable() || std::exchange(_updating, true))
        return;
    nextFrame([layout = Ref(this)] {
        // `_updating` may have been cleared meanwhile, as `ShopCarousel::turn` does; then `moveOn`
        // is left out.
        if (layout && std::exchange(layout->_updating, false))
            layout->moveOn();
    });
}

ShopDisplay::Cell ShopSpotlight::bringForward(int index, bool follow) {
    _index = index;
    _active = _display[std::size_t(index)];
    _following = {};
    if (follow && _active.offer)
        _following = _active.offer->onUpdateAvailablilty.add(this, [this] { checkItem(); });
    const Cell cell = cellOf(_active) ? cellOf(_active) : create(_active);
    if (cell)
        cell->setActive(true);
    return cell;
}
