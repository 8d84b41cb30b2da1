/*
 * Fills a small shop dialog with one category's offers and closes it once it has served its
 * purpose. Make opens the template, stores the price and builds the grid, the currency display and
 * the message; onFrame keeps the daily sale's countdown going. The two tap methods lead to other
 * screens, and closeIfPointless runs after those to see whether the price can now be paid. A
 * purchase among its own offers goes through closeAfterPayout instead.
 */
#include "shop/currencies/ModalQuickBuy.h"

#include "contract/Currency.h"
#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/values/Formatting.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/text/Text.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "server/commands/PriceCheck.h"
#include "shop/currencies/LocalCoinManager.h"
#include "shop/currencies/SharedCurrencyDisplay.h"
#include "shop/items/Shelves.h"
#include "shop/sales/ModalSaleMainQueue.h"
#include "shop/screens/ModalShop.h"
#include "shop/screens/ModalShopTabbed.h"
#include "ui/input/TapPause.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/GiveWay.h"
#include "ui/modals/ModalStack.h"

#include <algorithm>

using namespace engine;

namespace {

constexpr int neverListedItem = 7;
// Categories that the settings may name in place of the shop's own.
constexpr int quickCoins = 7;
constexpr int quickGems = 8;

int categoryShownFor(int asked) {
    if (asked == ShopCategory::Coins)
        return Helpers::settingInt(SettingId::QuickBuyCoinsCategory);
    return asked == ShopCategory::Gems ? Helpers::settingInt(SettingId::QuickBuyGemsCategory) : asked;
}

} // namespace

REGISTER(ModalQuickBuy, MonoModal) {
    field("_gist", &ModalQuickBuy::_gist).required();
    field("_cdContainer", &ModalQuickBuy::_cdContainer);
    field("_dailySaleTimeLeft", &ModalQuickBuy::_dailySaleTimeLeft);
    field("_dailySaleArea", &ModalQuickBuy::_dailySaleArea);
    field("_grid", &ModalQuickBuy::_grid).required();
    method("tapShop", &ModalQuickBuy::tapShop);
    method("tapDailySale", &ModalQuickBuy::tapDailySale);
}

Ref<ModalQuickBuy> ModalQuickBuy::Make(int category, std::shared_ptr<MarrowenML> price) {
    const std::string path = Helpers::settingString(SettingId::QuickBuyTemplate);
    const auto modal = path.empty() ? nullptr : open<ModalQuickBuy>(path);
    if (modal) {
        // The price must be stored before make runs, because showCurrency writes its message only
        // when there is one.
        modal->_price = std::move(price);
        modal->make(categoryShownFor(category));
    }
    return modal;
}

void ModalQuickBuy::make(int category) {
    findDailySale();
    auto items = Shelves::ItemsOf(category);
    std::erase_if(items, [](const auto &item) { return item->id() == neverListedItem; });
    _grid->fillWith(items, true);
    // A second tap on the price that was too high buys nothing here.
    TapPause::On(_grid->cellParent(), TapPause::costly);
    _gist->setText("");
    // The category arrives here after the settings had their say, so coins may come as 3 or 7 and
    // gems as 4 or 8. Another category leaves the message empty and adds no currency display.
    if (category == ShopCategory::Coins || category == quickCoins)
        showCurrency(Currency::Coins);
    else if (category == ShopCategory::Gems || category == quickGems)
        showCurrency(Currency::Gems);
}

// Takes the first daily sale in the sorted list, then blanks the countdown and shows or hides the
// sale's area to match. onFrame calls it again when that sale is over, so a following one can take
// its place.
void ModalQuickBuy::findDailySale() {
    _sale = nullptr;
    if (const auto packages = Game::Context<SalePackages>())
        for (const auto &sale : packages->activeSalePackagesSorted())
            if (!_sale && sale->theme() == SalePackages::Sale::Daily)
                _sale = sale;
    if (_dailySaleTimeLeft)
        _dailySaleTimeLeft->setText("");
    if (_dailySaleArea)
        _dailySaleArea->setActive(_sale != nullptr);
}

void ModalQuickBuy::showCurrency(int currency) {
    if (_cdContainer) {
        // During a game the display follows the counter of found coins, while the message below
        // still takes its name from the plain currency.
        const int counted = currency == Currency::Coins ? LocalCoinManager::ShownCoins() : currency;
        SharedCurrencyDisplay::Make(counted)->object().setParent(_cdContainer, false);
    }
    if (_price)
        _gist->setText(LocalizationLoader::GetLocalized(
            "Source.CANNOT_AFFORD", {TypeSelect::Select("currencies", currency)->getString("name_plural")}));
}

void ModalQuickBuy::onFrame() {
    MonoModal::onFrame();
    if (_sale && _sale->isOver())
        findDailySale();
    // Tests _sale again because findDailySale may just have cleared it.
    if (_dailySaleTimeLeft && _sale)
        _dailySaleTimeLeft->setText(Helpers::TimeToHuman(std::max(0, _sale->timeLeft()), 2, true));
}

// With another page or dialog between them the player wouldn't see the store.
bool ModalQuickBuy::isRightOver(const Ref<StackableModal> &page) const {
    const auto &open = OpenModals();
    const auto self = std::ranges::find(open, handle(), &Ref<MonoModal>::handle);
    // The test against begin must come before std::prev, which has no valid result there. With the
    // store and then this dialog open it is true; with another dialog between them it is false.
    return page && self != open.begin() && self != open.end() && std::prev(self)->handle() == page.handle();
}

void ModalQuickBuy::tapShop() {
    const auto stack = ModalStack::Current();
    if (!stack)
        return;
    const auto page = stack->top();
    if ((page.as<ModalShop>() || page.as<ModalShopTabbed>()) && isRightOver(page))
        return close();
    AnalyticsWrapper::StoreOpened(AnalyticsWrapper::StoreType::Premium, "quick_buy", "shop");
    const auto shop = ModalShop::Make(ShopCategory::None);
    stack->pushInFront(shop);
    if (shop)
        shop->then(this, [this] { closeIfPointless(); });
}

void ModalQuickBuy::tapDailySale() {
    ModalSaleMainQueue::Make()->then(this, [this] { closeIfPointless(); });
}

// The player has bought elsewhere what was missing, and may have had second thoughts about what it was for.
void ModalQuickBuy::closeIfPointless() {
    // Without a price there is nothing to measure against, so the dialog stays open.
    if (_price && PriceCheck::canPay(_price))
        close();
}

// What follows the close would happen unseen behind the payout, and the start of a game would sweep that away.
void ModalQuickBuy::closeAfterPayout() {
    // Raised before either way of closing, so listeners hear of the purchase while this dialog is
    // still open.
    onBought.raise();
    const auto payouts = Scene::all<ModalItemReceived>();
    if (payouts.empty())
        return close();
    interactabilityPause();
    giveWay(*this, *payouts.back());
}
