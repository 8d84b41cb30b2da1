/*
 * Builds cells for the usable entries in the order of `_display`, up to `_maxItems`, then moves
 * those whose override names a sibling index. When an offer comes or goes, `refreshTray` runs the
 * whole filling again with the same plan.
 */
#include "shop/layouts/ShopTray.h"

#include "data/rows/Reading.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "shop/items/ShopItem.h"
#include "ui/input/TapPause.h"

using namespace engine;

REGISTER(ShopTray, ShopDisplay) {
    field("_autoRefreshTray", &ShopTray::_autoRefreshTray);
    field("_maxItems", &ShopTray::_maxItems);
}

void ShopTray::fill() {
    // The offers belong to this fill, and their handlers go with them.
    if (_autoRefreshTray)
        for (const auto &offer : _shopItems)
            listen(offer->onUpdateAvailablilty, [this] { refreshTray(); });
    readOverrides();

    std::vector<Cell> cells;
    // With `_maxItems` at -1 the two numbers never meet, so there is no limit.
    for (int position = 0; position < int(_display.size()) && int(cells.size()) != _maxItems; ++position) {
        const Entry &entry = _display[std::size_t(position)];
        // Overrides count the cells made: if the first entry is unavailable, the second one takes
        // place 0 and its override.
        if (entry.isUsable() && (!entry.offer || checkAvailable(*entry.offer, position)))
            if (const Cell cell = create(entry, overrideAt(cells.size()).templateString))
                cells.push_back(cell);
    }
    // Cells move only after the last one is made, since each new one is appended behind the
    // others.
    for (std::size_t place = 0; place < cells.size(); ++place)
        if (const int index = overrideAt(place).index; index >= 0)
            cells[place]->setSiblingIndex(std::size_t(index));
    TapPause::On(object(), TapPause::costly); // prices that come by themselves, or with the page, meet no hasty tap
}

void ShopTray::readOverrides() {
    _overrides.clear();
    for (const Value &entry : _data["_overrides"].list()) {
        const auto place = [&](std::string_view key) { return int(reading::wholeNumber(entry[key]).value_or(-1)); };
        _overrides.push_back({place("_override_index"), place("_index"), convert::toText(entry["_prefab"])});
    }
}

ShopTray::Override ShopTray::overrideAt(std::size_t place) const {
    const auto found = std::ranges::find(_overrides, int(place), &Override::overrideIndex);
    return found == _overrides.end() ? Override() : *found;
}

void ShopTray::refreshTray() {
    if (std::exchange(_resetting, true))
        return;
    nextFrame([tray = Ref(this)] {
        if (!tray)
            return;
        // `guarded` keeps an error in the filling from skipping the reset of `_resetting`, without
        // which no later refresh would start.
        guarded([&] { tray->fillWith(tray->_data); });
        tray->_resetting = false;
    });
}
