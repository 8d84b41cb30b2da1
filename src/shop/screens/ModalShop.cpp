/*
 * Builds the shop's page as one tray. `Make` opens the modal, tells the top bar and starts `fill`,
 * a routine that adds a cell for each row of `salesAndCategories`, one per frame, and then scrolls
 * to the cell of the category asked for.
 */
#include "shop/screens/ModalShop.h"

#include "core/contexts/Game.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "shop/items/Shelves.h"
#include "shop/sales/SalePackages.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/input/TapPause.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ModalShop, StackableModal) {
    field("_tray", &ModalShop::_tray).required();
    method("Make", &ModalShop::Make);
}

static MonoTray::DataSources salesAndCategories() {
    MonoTray::DataSources rows;
    if (const auto sales = Game::Context<SalePackages>())
        for (const auto &sale : sales->activeSalePackagesSorted())
            rows.emplace_back(ValueMap{{"sale", Value::of(sale)}});
    // Inactive shelves and ids below `ShopCategory::Coins` are left out, and `sort_order` sets the
    // order. Without the table the list holds the sales alone.
    if (const auto categories = TypeSelect::Select("shop_categories"))
        for (const auto &category :
             categories->where("active", "=", 1)->where("id", ">=", ShopCategory::Coins)->sort("sort_order"))
            rows.emplace_back(category);
    return rows;
}

Ref<ModalShop> ModalShop::Make(int category) {
    const auto modal = open<ModalShop>("modal/modalShop");
    if (modal) {
        SharedTopBar::StoreOpened(*modal);
        modal->run(modal->fill(category));
    }
    return modal;
}

// One row a frame, while the page fades in: all shelves at once would make it stutter.
Routine ModalShop::fill(int category) {
    _tray->setFilling(true);
    MonoTray::Item wanted;
    for (const TieInDataSource &row : salesAndCategories()) {
        // The pause is asked for anew with each row, so that it goes on for as long as rows are
        // being added.
        TapPause::On(_tray->cellParent(), TapPause::costly); // a second tap on what has opened the store buys nothing
        co_await frame();
        const MonoTray::Item cell = _tray->addDefaultChicklet(row);
        // A row without a type can't be the wanted one; if several match, the last one wins.
        if (row.type() && row.type()->id() == category)
            wanted = cell;
    }
    _tray->setFilling(false);
    // When no row carries the id there is nothing to scroll to.
    if (!wanted)
        co_return;
    constexpr float scrollTime = 1;
    TapPause::On(_tray->cellParent(), scrollTime + TapPause::surprise); // prices go by until the wanted row is there
    _tray->scrollToChicklet(wanted, MonoTray::PlacementType::Center, nullptr, true, scrollTime);
}
