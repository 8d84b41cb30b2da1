/*
 * Runs the shop's five tabs as states of one modal. `Make` opens it, and `addTabs` hooks
 * `changeStorePage` to the tab control before the tabs are filled in. From then on a selected tab
 * id picks a state, whose `enter` clears its own grid and fills it again. The sales come from
 * `SalePackages`, the items of the other four grids from `Shelves::ItemsOf`.
 */
#include "shop/screens/ModalShopTabbed.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "game/powerups/info/ModalPowerUpDetails.h"
#include "shop/items/Shelves.h"
#include "shop/sales/SalePackages.h"
#include "social/referrals/ReferralGoals.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/controls/TabControl.h"
#include "ui/input/TapPause.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

namespace {

// Clears the grid first, since it still holds the cells of the last visit when a tab is entered
// again.
void stock(MonoTray &grid, int category) {
    grid.clear();
    grid.fillWith(Shelves::ItemsOf(category), true);
}

} // namespace

struct ModalShopTabbed::StateSales : ParentState<ModalShopTabbed> {
    void enter(const ValueMap &) override {
        // Both grids are emptied before the sales are looked up, so that without a `SalePackages`
        // context the tab is blank instead of showing old offers.
        _m->_salesGrid->clear();
        _m->_navigationGrid->clear();
        const auto sales = Game::Context<SalePackages>();
        if (!sales)
            return;
        int place = 0;
        for (const auto &sale : sales->activeSalePackagesSorted()) {
            // Only the first sale is marked active: three sales get the places 0, 1, 2 and the
            // `active` values 1, 0, 0. Sale and dot share the same data, which keeps the two grids
            // in step.
            const ValueMap data{{"sale", Value::of(sale)}, {"sort", place}, {"active", int(place == 0)}};
            _m->_salesGrid->addDefaultChicklet(data);
            if (Helpers::settingInt("navigation_dots") == 1)
                _m->_navigationGrid->addDefaultChicklet(data);
            ++place;
        }
    }
};

struct ModalShopTabbed::StatePowerups : ParentState<ModalShopTabbed> {
    void enter(const ValueMap &) override {
        stock(*_m->_powerupsGrid, ShopCategory::PowerUps);
        if (Helpers::settingBool("shop_referral_chicklet"))
            Game::WaitOneFrame(whileIn(*this, [this] {
                // The referral cell is added a frame after the shelf's own items. The modal may be
                // gone by then, so it is checked before its grid is touched.
                if (_m)
                    _m->_powerupsGrid->addDefaultChicklet(
                        ValueMap{{"payout", Value::of(ReferralGoals::totalPayout())}, {"refer", true}});
            }));
    }
};

struct ModalShopTabbed::StateGems : ParentState<ModalShopTabbed> {
    void enter(const ValueMap &) override { stock(*_m->_gemsGrid, ShopCategory::Gems); }
};

struct ModalShopTabbed::StateCoins : ParentState<ModalShopTabbed> {
    void enter(const ValueMap &) override { stock(*_m->_coinsGrid, ShopCategory::Coins); }
};

struct ModalShopTabbed::StateClubCash : ParentState<ModalShopTabbed> {
    void enter(const ValueMap &) override { stock(*_m->_clubGrid, ShopCategory::ClubCash); }
};

REGISTER(ModalShopTabbed, StackableModal) {
    field("_salesGrid", &ModalShopTabbed::_salesGrid).required();
    field("_navigationGrid", &ModalShopTabbed::_navigationGrid).required();
    field("_gemsGrid", &ModalShopTabbed::_gemsGrid).required();
    field("_coinsGrid", &ModalShopTabbed::_coinsGrid).required();
    field("_clubGrid", &ModalShopTabbed::_clubGrid).required();
    field("_powerupsGrid", &ModalShopTabbed::_powerupsGrid).required();
    field("_tabControl", &ModalShopTabbed::_tabControl).required();
    method("Make", &ModalShopTabbed::Make);
    method("tapMyPowerUps", &ModalShopTabbed::tapMyPowerUps);
    state<StateSales>("StateSales");
    state<StatePowerups>("StatePowerups");
    state<StateGems>("StateGems");
    state<StateCoins>("StateCoins");
    state<StateClubCash>("StateClubCash");
}

Ref<ModalShopTabbed> ModalShopTabbed::Make(int focusTab) {
    const auto modal = open<ModalShopTabbed>("modal/modalShopTabbed");
    if (modal) {
        SharedTopBar::StoreOpened(*modal);
        modal->addTabs(focusTab);
        TapPause::On(*modal->stateObject(), TapPause::costly); // a second tap on what has opened the store buys nothing
    }
    return modal;
}

void ModalShopTabbed::addTabs(int focusTab) {
    const auto tab = [this](int id, std::string_view nameKey, std::string_view sprite, std::string_view state) {
        // Besides its looks, each tab carries a reference to this modal's object. `name` is
        // translated here, so the tab receives finished text.
        return ValueMap{{"id", id},
                        {"name", LocalizationLoader::GetLocalized(nameKey)},
                        {"sprite", sprite},
                        {"state", state},
                        {"modalShopTabbed", Ref<engine::Object>(&object())}};
    };
    // The wanted tab and the listener are both in place before `fillWith`, so that a selection
    // made while the tabs are being filled in already reaches `changeStorePage`.
    _tabControl->desiredId = focusTab;
    _selection = _tabControl->onTabSelected.add(this, [this](int id) { changeStorePage(id); });
    // The ids are the values of `Tab`, 0 to 4 from left to right, and `changeStorePage` switches
    // on the same ones. The outer two tabs have left and right states of their own.
    _tabControl->fillWith({
        tab(Sales, "Source.SHOP_TAB_SALES", "icons/star", "StateLeftActive"),
        tab(PowerUps, "Source.SHOP_TAB_POWERUPS", "icons/powerUp", "StateCentreInactive"),
        tab(Gems, "Source.SHOP_TAB_GEMS", "icons/gem", "StateCentreInactive"),
        tab(Coins, "Source.SHOP_TAB_COINS", "icons/coin", "StateCentreInactive"),
        tab(ClubCash, "Source.SHOP_TAB_CLUB_CASH", "currencies/clubCash", "StateRightInactive"),
    });
}

// Entering a state is what fills a grid, so there is nothing else to do here. An id outside `Tab`
// matches no case and leaves the page as it is.
void ModalShopTabbed::changeStorePage(int tabId) {
    switch (tabId) {
    case Sales:
        toState<StateSales>();
        break;
    case PowerUps:
        toState<StatePowerups>();
        break;
    case Gems:
        toState<StateGems>();
        break;
    case Coins:
        toState<StateCoins>();
        break;
    case ClubCash:
        toState<StateClubCash>();
        break;
    }
}

void ModalShopTabbed::tapMyPowerUps() {
    ModalStack::Show(ModalPowerUpDetails::Make());
}

// The subscription ends before the base class closes the modal, so that a tab event during closing
// can't switch the page and stock a grid again.
void ModalShopTabbed::close() {
    _selection.end();
    StackableModal::close();
}
