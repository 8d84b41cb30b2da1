#include "shop/screens/ModalShop.h"

#include "core/contexts/Game.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "shop/items/Shelves.h"
#include "shop/sales/SalePackages.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(ModalShop, StackableModal) {
    field("_tray", &ModalShop::_tray).required();
    method("Make", &ModalShop::Make);
}

Ref<ModalShop> ModalShop::Make(int category) {
    const auto modal = open<ModalShop>("modal/modalShop");
    if (modal)
        modal->fill(category);
    return modal;
}

void ModalShop::fill(int category) {
    if (const auto sales = Game::Context<SalePackages>())
        for (const auto &sale : sales->activeSalePackagesSorted())
            _tray->addDefaultChicklet(ValueMap{{"sale", Value::of(sale)}});
    const auto categories = TypeSelect::Select("shop_categories");
    if (!categories)
        return;
    for (const auto &row :
         categories->where("active", "=", 1)->where("id", ">=", ShopCategory::Coins)->sort("sort_order"))
        if (const auto cell = _tray->addDefaultChicklet(row); cell && row->id() == category)
            _tray->scrollToChicklet(cell, MonoTray::PlacementType::Center, nullptr, true, 1);
}
