/*
 * Shows the active sales one at a time in a pop-up, turns through them by itself and sells the one
 * on view. onMake takes the list once; after that turn and dropGone move `_sale` along it, and
 * show redraws everything and restarts the time until the next turn. onFrame drops and turns only
 * while no purchase runs and no finger is down. `_sale` is null when there was nothing to show or
 * it has been bought, so whatever can run then checks it first.
 */
#include "shop/sales/ModalSaleMainQueue.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/reporting/BigData.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeRow.h"
#include "engine/base/Time.h"
#include "engine/draw/Image.h"
#include "engine/draw/Material.h"
#include "engine/input/Input.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "postgame/payouts/ChickletMLToken.h"
#include "shop/sales/SaleDisplay.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/input/TapPause.h"
#include "ui/modals/GiveWay.h"

using namespace engine;

REGISTER(ModalSaleMainQueue, MonoModal) {
    field("_navigationText", &ModalSaleMainQueue::_navigationText).required();
    field("_discountPercent", &ModalSaleMainQueue::_discountPercent).required();
    field("_discountPrice", &ModalSaleMainQueue::_discountPrice).required();
    field("_priceDisplay", &ModalSaleMainQueue::_priceDisplay).required();
    field("_timeLeft", &ModalSaleMainQueue::_timeLeft).required();
    field("_timeLeftChristmas", &ModalSaleMainQueue::_timeLeftChristmas).required();
    field("_titleText", &ModalSaleMainQueue::_titleText).required();
    field("_guaranteedText", &ModalSaleMainQueue::_guaranteedText).required();
    field("_payout", &ModalSaleMainQueue::_payout).required();
    field("_payoutLong", &ModalSaleMainQueue::_payoutLong).required();
    field("_payoutChristmasTop", &ModalSaleMainQueue::_payoutChristmasTop).required();
    field("_payoutChristmasBottom", &ModalSaleMainQueue::_payoutChristmasBottom).required();
    field("_buttonBuy", &ModalSaleMainQueue::_buttonBuy).required();
    field("_guaranteedArea", &ModalSaleMainQueue::_guaranteedArea).required();
    field("_leftDiscountArea", &ModalSaleMainQueue::_leftDiscountArea).required();
    field("_rightDiscountArea", &ModalSaleMainQueue::_rightDiscountArea).required();
    field("_defaultColor", &ModalSaleMainQueue::_defaultColor);
    method("tapNext", &ModalSaleMainQueue::tapNext);
    method("tapPrev", &ModalSaleMainQueue::tapPrev);
    method("tapBuy", &ModalSaleMainQueue::tapBuy);
    state<StateNormal>("StateNormal");
    state<StateChristmas>("StateChristmas");
}

// Also by a payment of an earlier run, which may be granted just after the pop-up has opened.
static bool isGone(const std::shared_ptr<SalePackages::Sale> &sale) {
    return sale->isBoughtOut() || sale->isOver();
}

// Without the context the list is empty, which callers treat like having no sales.
static SalePackages::Sales availableSales() {
    const auto packages = Game::Context<SalePackages>();
    return packages ? packages->activeSalePackagesSorted() : SalePackages::Sales();
}

Ref<ModalSaleMainQueue> ModalSaleMainQueue::Make() {
    // A setting names the template, so any template it can name needs all the required fields
    // above.
    return open<ModalSaleMainQueue>(Helpers::settingString(SettingId::DailySaleTemplate));
}

// Null when nothing is on sale, so the caller has to check. onMake fetches the list again and
// copes by itself if it has become empty.
Ref<ModalSaleMainQueue> ModalSaleMainQueue::MakeIfAny() {
    return availableSales().empty() ? nullptr : Make();
}

void ModalSaleMainQueue::onMake() {
    AnalyticsWrapper::StoreOpened(AnalyticsWrapper::StoreType::Premium, "main_queue", "daily_sale");
    _sales = availableSales();
    if (_sales.empty()) {
        after(0, this, [this] { close(); }); // the caller has yet to say what follows
        return;
    }
    // Every sale is listened to, since any of them can come into view. One that is renewed out of
    // view needs nothing now, because show reads its terms when its turn comes. The plain pointer
    // serves for comparison only.
    for (const auto &sale : _sales)
        listen(sale->onNewDefinition, [this, renewed = sale.get()] {
            if (_sale.get() != renewed)
                return;
            show();
            // The price may have changed under the player's finger, so the button pauses, lest a
            // tap meant for the old terms buys on the new ones.
            holdBuyBack();
        });
    _sale = _sales.front();
    show();
    holdBuyBack();
}

void ModalSaleMainQueue::onFrame() {
    MonoModal::onFrame();
    if (!_sale)
        return;
    showTimeLeft();
    // During a purchase the list stays as it is, so the sale being bought remains on view even if
    // it ends meanwhile.
    if (isBuying() || !Input::touches().empty()) // a finger that is down means the sale that it has met
        return;
    // Dropping goes before turning, so a turn made here can't land on a sale that is gone.
    if (std::ranges::any_of(_sales, isGone)) {
        dropGone();
    } else if (!_isChosen && _sales.size() > 1 && Time::unscaled() > _targettime) {
        tapNext();
        // The sale has changed without the player asking, so a tap aimed at the one before must
        // not buy this one.
        holdBuyBack();
    }
}

void ModalSaleMainQueue::dropGone() {
    std::erase_if(_sales, isGone);
    if (_sales.empty())
        return close();
    // Still valid after the erase, because `_sale` shares ownership of the sale with the list.
    if (isGone(_sale)) {
        _sale = _sales.front();
        holdBuyBack();
    }
    // Needed even when the sale on view has stayed: its number, the total and whether there are
    // others may have changed.
    show();
}

void ModalSaleMainQueue::turn(int step) {
    const int count = int(_sales.size());
    if (count < 2 || !_sale || isBuying())
        return;
    // Adding the count keeps a step back from going below zero: with 3 sales, step -1 from
    // position 0 gives (0 - 1 + 3) % 3 = 2, and step 1 from position 2 gives 0.
    _sale = _sales[std::size_t((position() + step + count) % count)];
    // Comes after the change, so it names the sale that now appears. It counts from 0, while the
    // text for the player counts from 1.
    Helpers::BigDataLog(BigData::Log_type::Client, "MainSaleImpression", "saleNum" + std::to_string(position()));
    show();
    // Asks for a pause of 0 only. Where the sale changes unasked, the longer one of holdBuyBack is
    // called for afterwards.
    TapPause::On(_buttonBuy->object(), 0);
}

// Needs a sale in `_sale` that is also in `_sales`. Starting the time afresh gives each sale its
// full stay, however it came into view.
void ModalSaleMainQueue::show() {
    setTheme();
    populate();
    showTimeLeft();
    resetTimeToRotate();
}

void ModalSaleMainQueue::setTheme() {
    if (isChristmas()) {
        toState<StateChristmas>();
        return;
    }
    toState<StateNormal>();
    // Set for every theme and not only for the night, because the same text serves one sale after
    // another and would otherwise stay white.
    _discountPrice->setColour(_sale->theme() == SalePackages::Sale::Night ? Colour{1, 1, 1, 1} : _defaultColor);
    const auto theme = _sale->themeType();
    if (!theme)
        return;
    const auto material = [&](std::string_view column) { return Resources::load<Material>(theme->getString(column)); };
    _leftDiscountArea->setSprite(theme->getSprite("burst_colour"));
    _rightDiscountArea->setSprite(theme->getSprite("burst_colour"));
    _guaranteedArea->setSprite(theme->getSprite("guarenteed_frame"));
    _titleText->setMaterial(material("title_font_material"));
    _discountPercent->setMaterial(material("text_font_material"));
    _priceDisplay->setMaterial(material("text_font_material"));
    _guaranteedText->setMaterial(material("guaranteed_font_material"));
}

void ModalSaleMainQueue::populate() {
    TieInDataSource data;
    SaleDisplay::describe(*_sale, data);
    // The same values under a second name. They are read back from the data, so describe must have
    // filled it before.
    data.set("nameSale", data["name"]);
    data.set("discountPercent", data["percent"]);
    data.set("hasOthers", _sales.size() > 1);
    object().component<TieInDispatcher>()->dispatch(data);
    _navigationText->setKey("Source.SALE_DEAL", {position() + 1, int(_sales.size())});
    showPayout();
}

void ModalSaleMainQueue::showPayout() {
    constexpr std::size_t mostInOneRow = 6;
    const auto displays = {_payout, _payoutLong, _payoutChristmasTop, _payoutChristmasBottom};
    // All four are emptied, since the sale before may have used a different display from the one
    // filled now.
    for (const auto &display : displays)
        display->clear();
    // Outside the Christmas theme, 6 tokens still fit `_payout`, and from 7 on `_payoutLong` takes
    // them.
    if (const auto payout = _sale->payout(); isChristmas())
        SaleDisplay::showInTwoRows(*_sale, *_payoutChristmasTop, *_payoutChristmasBottom);
    else
        (payout->tokens().size() > mostInOneRow ? _payoutLong : _payout)->show(payout);
    // Has to follow the filling, as it goes through the cells that the displays now hold. A token
    // that calls back restarts the time, so the pop-up doesn't turn away from a payout the player
    // is busy with.
    for (const auto &display : displays)
        for (const auto &cell : display->chicklets())
            if (const auto token = cell->component<ChickletMLToken>())
                token->setCallback([this] { resetTimeToRotate(); });
}

void ModalSaleMainQueue::showTimeLeft() {
    SaleDisplay::showTimeLeft(*_sale, isChristmas() ? *_timeLeftChristmas : *_timeLeft);
}

void ModalSaleMainQueue::resetTimeToRotate() {
    // Uses the same unscaled clock that onFrame compares with.
    _targettime = Time::unscaled() + Helpers::settingInt(SettingId::SecondsOfSale);
}

void ModalSaleMainQueue::holdBuyBack() {
    TapPause::On(_buttonBuy->object(), TapPause::costly);
}

// For a sale that isn't in the list this would give the size of the list, one past the last
// position. That is why dropGone replaces a dropped `_sale` before it calls show.
int ModalSaleMainQueue::position() const {
    return int(std::ranges::find(_sales, _sale) - _sales.begin());
}

void ModalSaleMainQueue::tapBuy() {
    if (!_sale || isBuying())
        return;
    AnalyticsWrapper::StoreItemClick(AnalyticsWrapper::StoreType::Premium, std::to_string(_sale->costId()));
    Helpers::BigDataLog(BigData::Log_type::Client, "MainSaleClick", "saleNum" + std::to_string(position()));
    // From here on onFrame no longer turns by itself, so the player still finds this sale on view
    // if the purchase doesn't go through.
    _isChosen = true;
    buy(this, _sale, _buttonBuy);
}

// Reports from the sale passed in, not from `_sale`, which is cleared here. After that onFrame,
// turn and tapBuy return early, and the pop-up only waits to give way to the payout.
void ModalSaleMainQueue::onBought(const SalePackages::Sale &sale, MonoModal &payoutDialog) {
    AnalyticsWrapper::ItemAcquired(AnalyticsWrapper::AcquisitionType::Premium, "main_queue", 1,
                                   std::to_string(sale.costId()));
    _sale = nullptr; // its end no longer ends the pop-up: the payout does
    giveWay(*this, payoutDialog);
}
