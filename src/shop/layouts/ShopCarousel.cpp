/*
 * Keeps one entry of a scrolling row in front and moves on when an arrow is tapped, the row is
 * swiped or the offer in front runs out. All these ways lead to `show`, which looks for a usable
 * entry from `_index` on in the direction `dir`, brings it forward, arranges the cells made so
 * far, sets the arrows and scrolls. `_isScrolling` locks out swipes until the scroll has arrived.
 */
#include "shop/layouts/ShopCarousel.h"

#include "engine/object/Register.h"
#include "ui/input/DimLayer.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ShopCarousel, ShopSpotlight) {
    field("_buttonLeft", &ShopCarousel::_buttonLeft);
    field("_buttonRight", &ShopCarousel::_buttonRight);
    field("_loop", &ShopCarousel::_loop);
    field("_scroll", &ShopCarousel::_scroll);
    field("_dragArea", &ShopCarousel::_dragArea);
    field("_swipeThreshold", &ShopCarousel::_swipeThreshold);
    field("_scrollTray", &ShopCarousel::_scrollTray).required();
    method("tapLeft", &ShopCarousel::tapLeft);
    method("tapRight", &ShopCarousel::tapRight);
}

REGISTER(ShopCarousel::DragArea, Component) {}

void ShopCarousel::started() {
    if (_scroll && _dragArea)
        listen(_dragArea->onSwipe, [this](float distance) { swipe(distance); });
}

void ShopCarousel::fill() {
    _active = {};
    // `updateButtons` does nothing when an arrow is missing, so a lone arrow beside a single entry
    // is hidden here.
    for (const Cell &arrow : {_buttonLeft, _buttonRight})
        if (arrow && _display.size() == 1)
            arrow->setActive(false);
    show(true);
}

void ShopCarousel::swipe(float distance) {
    if (std::abs(distance) < _swipeThreshold || _isScrolling)
        return;
    const int step = distance > 0 ? -1 : 1;
    // `inRange` changes a place beyond the ends, so equality means that there is a neighbour: with
    // 3 entries at place 2, step 1 gives 3, which becomes 0, and the swipe is ignored.
    if (inRange(_index + step) == _index + step)
        turn(step);
}

void ShopCarousel::turn(int step) {
    dir = step;
    _index += step;
    // The turn picks an entry itself, so a `moveOn` still due for the next frame is called off.
    _updating = false;
    show(false);
}

void ShopCarousel::show(bool immediate) {
    const auto next = usableFrom(_index, dir);
    const Cell cell = next ? bringForward(*next, true) : nullptr;
    arrangeCells();
    updateButtons();
    if (!next)
        onNoShopItemsAvailable.raise();
    else if (cell)
        scrollTo(cell, immediate);
}

void ShopCarousel::arrangeCells() {
    for (const Entry &entry : _display)
        if (const Cell cell = cellOf(entry)) {
            cell->toFront();
            cell->setActive(entry.isUsable());
            if (const auto shade = cell->component<DimLayer>())
                shade->dimLayerSet(entry != _active);
        }
}

void ShopCarousel::scrollTo(const Cell &cell, bool immediate) {
    _isScrolling = true;
    const auto arrived = [carousel = Ref(this)] {
        if (carousel)
            carousel->_isScrolling = false;
    };
    _scrollTray->scrollToChicklet(cell, MonoTray::PlacementType::Top, arrived, true, immediate ? 0 : 1);
}

void ShopCarousel::updateButtons() {
    if (!_buttonLeft || !_buttonRight)
        return;
    bool left = false, right = false;
    for (int i = 0; i < int(_display.size()); ++i)
        if (_display[std::size_t(i)].isUsable()) {
            // With three usable entries and `_index` 2, place 0 sets `left`, and then place 1 sets
            // `right` if `_loop` is on.
            right = right || i > _index || (left && _loop);
            left = left || i < _index;
        }
    _buttonLeft->setActive(left);
    _buttonRight->setActive(right);
}
