/*
 * Shows one sale in the shop's list and sells it. Whenever data arrives, process keeps the sale,
 * adds its description for the receivers and picks the layout by the length of the payout. From
 * then on onFrame updates the time left and lets the chicklet leave when the sale is over, while
 * tapBuy starts the purchase and onBought reports it.
 */
#include "shop/sales/ChickletShopSale.h"

#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "shop/sales/SaleDisplay.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

REGISTER(ChickletShopSale, MonoChicklet) {
    field("_buttonBuy", &ChickletShopSale::_buttonBuy).required();
    field("_payoutTop", &ChickletShopSale::_payoutTop).required();
    field("_payoutBottom", &ChickletShopSale::_payoutBottom).required();
    field("_oldPayout", &ChickletShopSale::_oldPayout).required();
    field("_bestValue", &ChickletShopSale::_bestValue).required();
    field("_timeLeft", &ChickletShopSale::_timeLeft).required();
    field("_newSaleItemNumber", &ChickletShopSale::_newSaleItemNumber);
    method("tapBuy", &ChickletShopSale::tapBuy);
    state<StateNewSale>("StateNewSale");
    state<StateOldSale>("StateOldSale");
}

TieInDataSource ChickletShopSale::process(TieInDataSource data) {
    _sale = data.get<std::shared_ptr<SalePackages::Sale>>("sale");
    _bestValue->setActive(data.getInt("sort") == 0);
    if (_sale) {
        // New terms can change the price, the texts and the layout alike, so the whole data is
        // dispatched again instead of single parts being mended. The one field holds only the
        // subscription to the latest sale.
        _terms = _sale->onNewDefinition.add(this, [this] { object().component<TieInDispatcher>()->redispatch(); });
        setUpTokens();
        SaleDisplay::describe(*_sale, data);
        SaleDisplay::showTimeLeft(*_sale, *_timeLeft);
    }
    return data;
}

void ChickletShopSale::setUpTokens() {
    // With the default of 8, a payout of 8 tokens still goes into two rows, and one of 9 into the
    // single display.
    if (const auto payout = _sale->payout(); int(payout->tokens().size()) > _newSaleItemNumber) {
        toState<StateOldSale>();
        _oldPayout->show(payout);
    } else {
        toState<StateNewSale>();
        SaleDisplay::showInTwoRows(*_sale, *_payoutTop, *_payoutBottom);
    }
}

void ChickletShopSale::onFrame() {
    MonoChicklet::onFrame();
    // Frames can come before any data has, and the data may hold no sale.
    if (!_sale)
        return;
    SaleDisplay::showTimeLeft(*_sale, *_timeLeft);
    leaveWhenOver(*this, *_sale);
}

void ChickletShopSale::tapBuy() {
    // A second tap during a purchase is neither reported nor starts another.
    if (!_sale || isBuying())
        return;
    reportTap(*_sale, *this);
    buy(this, _sale, _buttonBuy);
}

void ChickletShopSale::onBought(const SalePackages::Sale &sale, MonoModal &) {
    reportPurchase(sale, *this);
}
