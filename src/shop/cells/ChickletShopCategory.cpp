/*
 * Fills one row of the shop in one of three ways. `process` keeps the data in `_data` and picks
 * the state by it: a category becomes a shelf or, with the style "Large", a card for its first
 * item, and data without a type becomes the card of a sale. The states do the filling as they are
 * entered, and destroy the cell when they find nothing to show. Taps on the buy button reach the
 * current card state through the cell's own `tapBuy`.
 */
#include "shop/cells/ChickletShopCategory.h"

#include "contract/Currency.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/Progress.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "game/powerups/info/ModalPowerUpDetails.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "shop/currencies/SharedCurrencyDisplay.h"
#include "shop/items/Shelves.h"
#include "shop/items/ShopPurchase.h"
#include "social/referrals/SharedReferralRewardShopTile.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

struct ChickletShopCategory::StateSale : ParentState<ChickletShopCategory> {
    void enter(const ValueMap &) override {
        TieInDataSource &data = _m->_data;
        _sale = data.get<std::shared_ptr<SalePackages::Sale>>("sale");
        // Data with neither a type nor a sale leaves nothing to show. The return matters as much
        // as the destroying, since the lines below use the sale.
        if (!_sale)
            return object().destroy();
        // A new definition may change the price, the payout or the end, so the whole cell is
        // dispatched again instead of patching single values here.
        _sale->onNewDefinition.listen(this, [cell = _m] { cell->object().component<TieInDispatcher>()->redispatch(); });
        const auto theme = _sale->themeType();
        const std::string description = theme ? theme->getString("description") : "";
        _m->_saleDisplayStateMachine->toState<StateDisplayML>();
        _m->_saleDescriptionObject->setActive(!description.empty());
        // -1 stands for a sale without an end, which has no time left to show.
        _m->_timeObject->setActive(_sale->endTime() != -1);
        data.set("StateDisplayML", _sale->payout());
        data.set("name", theme ? theme->getString("name") : "");
        data.set("description", description);
        // A sale that isn't paid through the store has a single cost and none of the three price
        // values below, so its card is complete here.
        if (!_sale->isIAP()) {
            _m->_saleCostStateMachine->toState<StateML>();
            return data.set("cost", _sale->cost());
        }
        _m->_saleCostStateMachine->toState<StatePrice>();
        data.set("discount", _sale->discountText());
        data.set("price", _sale->iapPrice());
        data.set("fullPrice", _sale->iapValue());
    }

    void onFrame() override {
        // The text is rewritten only when the second changes: `exchange` stores the new count and
        // returns the old one. As the count is never below 0, the initial -1 differs from it and
        // the first frame writes the text. A sale that is over shows 0, not a negative time.
        if (const int seconds = std::max(_sale->timeLeft(), 0); std::exchange(_secondsShown, seconds) != seconds)
            _m->_timeLeft->setText(Helpers::TimeToHuman(seconds, 2, true));
        _m->leaveWhenOver(*_m, *_sale);
    }

    void tapBuy() {
        reportTap(*_sale, *_m);
        _m->buy(_m.get(), _sale, _m->_buttonBuy);
    }

    std::shared_ptr<SalePackages::Sale> _sale;
    int _secondsShown = -1;
};

struct ChickletShopCategory::StateLarge : ParentState<ChickletShopCategory> {
    void enter(const ValueMap &) override {
        TieInDataSource &data = _m->_data;
        const auto category = data.type();
        const auto items = Shelves::ItemsOf(category->id());
        // The card sells just the first item. This test must precede `front`, which is undefined
        // on an empty list.
        if (items.empty())
            return object().destroy();
        _item = items.front();
        _m->_descriptionObject->setActive(!category->getString("description").empty());
        if (category->getString("sprite").empty())
            _m->_displayStateMachine->toState<StateDisplayML>();
        else
            _m->_displayStateMachine->toState<StateDisplayImage>();
        data.set("StateDisplayML", _item->getMML("payout"));
        // Only items with the pricing "IAP" need a store product, so the others are finished
        // before one is looked up.
        if (_item->getString("pricing") != "IAP") {
            _m->_costStateMachine->toState<StateML>();
            return data.set("cost", _item->getMML("cost"));
        }
        _m->_costStateMachine->toState<StatePrice>();
        const auto product = Shelves::ProductOf(*_item);
        // Without a product the card stays visible, but it gets no prices and its button can't be
        // tapped.
        _m->_buttonBuy->setInteractable(product != nullptr);
        if (product)
            Shelves::ShowPrices(data, *product, "discount");
    }

    void tapBuy() {
        AnalyticsWrapper::StoreItemClick(AnalyticsWrapper::StoreType::Premium, std::to_string(_item->id()));
        // The button stays off until `ended` turns it on, and the cell's `tapBuy` ignores taps
        // while it is off. The retry goes through that same check, so it takes effect only once
        // the button is on again.
        _m->_buttonBuy->setInteractable(false);
        ShopPurchase::Begin(*_m,
                            {.item = _item,
                             .context = "shop",
                             .retry = [cell = _m] { cell->tapBuy(); },
                             .ended = [cell = _m](ShopPurchase::End) { cell->_buttonBuy->setInteractable(true); }});
    }

    std::shared_ptr<TypeRow> _item;
};

struct ChickletShopCategory::StateTile : ParentState<ChickletShopCategory> {
    void enter(const ValueMap &) override {
        const int category = _m->_data.type()->id();
        // Emptied once, ahead of both fills, because the shelf of power-ups puts the items of a
        // second category before its own.
        _m->_gridTile->clear();
        if (category == ShopCategory::PowerUps)
            _m->_gridTile->fillWith(Shelves::ItemsOf(ShopCategory::BeforePowerUps), true);
        _m->_gridTile->fillWith(Shelves::ItemsOf(category), true);
        // Counted after both fills, so the shelf of power-ups goes only if neither of its
        // categories gave a cell.
        if (_m->_gridTile->cellParent().childCount() == 0)
            object().destroy();
        else if (category == ShopCategory::ClubCash)
            showClubCash();
        else if (category == ShopCategory::PowerUps)
            offerDetails();
    }

    // The counter was made by this state, so it has to go with it, or it would stay in the cell
    // when that shows something else. Shelves without a counter have a null `_cd`.
    void exit() override {
        if (_cd)
            _cd->object().destroy();
    }

    // Moves both sides in by the same amount and keeps the vertical offsets: 300 gives 300 on the
    // left and -300 on the right. The value is set, not added, so repeated calls don't narrow the
    // title further.
    void insetTitle(float inset) {
        Transform &title = _m->_titleTransform->transform();
        title.setOffsets({inset, title.offsetMin().y}, {-inset, title.offsetMax().y});
    }

    // The top bar has no counter for it.
    void showClubCash() {
        insetTitle(300);
        _m->_cdContainer->transform().setScale(0.75f);
        _cd = SharedCurrencyDisplay::Make(Currency::ClubCash);
        _cd->object().setParent(_m->_cdContainer, false);
    }

    void offerDetails() {
        if (Helpers::FeatureIsUnlocked(Feature::PowerupBar)) {
            insetTitle(275);
            _m->_buttonDetails->setActive(true);
        }
        // An empty shelf never gets here, so the referral tile joins other items but doesn't keep
        // a shelf alive by itself.
        if (Helpers::settingBool("shop_referral_chicklet"))
            Game::WaitOneFrame(whileIn(*this, [grid = _m->_gridTile] {
                // The grid may have been destroyed in the frame between, so the captured reference
                // is tested before use.
                if (grid)
                    grid->addChicklet(&SharedReferralRewardShopTile::Make()->object());
            }));
    }

    Ref<SharedCurrencyDisplay> _cd;
};

REGISTER(ChickletShopCategory, MonoChicklet) {
    field("_titleTransform", &ChickletShopCategory::_titleTransform).required();
    field("_buttonDetails", &ChickletShopCategory::_buttonDetails).required();
    field("_cdContainer", &ChickletShopCategory::_cdContainer).required();
    field("_gridTile", &ChickletShopCategory::_gridTile).required();
    field("_card", &ChickletShopCategory::_card).required();
    field("_displayStateMachine", &ChickletShopCategory::_displayStateMachine).required();
    field("_costStateMachine", &ChickletShopCategory::_costStateMachine).required();
    field("_saleDisplayStateMachine", &ChickletShopCategory::_saleDisplayStateMachine).required();
    field("_saleCostStateMachine", &ChickletShopCategory::_saleCostStateMachine).required();
    field("_descriptionObject", &ChickletShopCategory::_descriptionObject).required();
    field("_saleDescriptionObject", &ChickletShopCategory::_saleDescriptionObject).required();
    field("_timeObject", &ChickletShopCategory::_timeObject).required();
    field("_timeLeft", &ChickletShopCategory::_timeLeft).required();
    field("_buttonBuy", &ChickletShopCategory::_buttonBuy).required();
    method("tapBuy", &ChickletShopCategory::tapBuy);
    method("tapDetails", &ChickletShopCategory::tapDetails);
    state<StateSale>("StateSale");
    state<StateLarge>("StateLarge");
    state<StateTile>("StateTile");
    state<StateML>("StateML");
    state<StatePrice>("StatePrice");
    state<StateDisplayImage>("StateDisplayImage");
    state<StateDisplayML>("StateDisplayML");
}

TieInDataSource ChickletShopCategory::process(TieInDataSource data) {
    _data = data;
    const auto category = data.type();
    // Without a type the first test fails, and the style is not read through a null pointer.
    const bool isShelf = category && category->getString("style") != "Large";
    // A cell that is filled again may still show the button from before. This has to precede the
    // change of state, because `StateTile` may turn the button on.
    _buttonDetails->setActive(false);
    _card->setActive(!isShelf);
    if (isShelf)
        toState<StateTile>();
    else if (category)
        toState<StateLarge>();
    else
        toState<StateSale>();
    return data;
}

void ChickletShopCategory::tapBuy() {
    if (!_buttonBuy->interactable())
        return;
    // A shelf matches neither cast, so a tap does nothing there.
    if (const auto sale = std::dynamic_pointer_cast<StateSale>(state()))
        sale->tapBuy();
    else if (const auto large = std::dynamic_pointer_cast<StateLarge>(state()))
        large->tapBuy();
}

void ChickletShopCategory::tapDetails() {
    ModalStack::Show(ModalPowerUpDetails::Make());
}

void ChickletShopCategory::onBought(const SalePackages::Sale &sale, MonoModal &) {
    reportPurchase(sale, *this);
}
