/*
 * Shows an item and sells it on behalf of the cells derived from it. `showPayout` must run first,
 * as it stores the row in `_type`, which `showPrice` and `tapBuy` read. `showPrice` then makes the
 * way to pay the cell's state. A tap turns the button off, hands the item to `ShopPurchase`, and
 * the end of the purchase turns it on again. The cell of an advertisement leaves its shelf once
 * its view is used or none is available.
 */
#include "shop/cells/ChickletShopOffer.h"

#include "contract/AdPlacementId.h"
#include "core/config/Config.h"
#include "core/creation/Content.h"
#include "core/reporting/BigData.h"
#include "core/values/Formatting.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/ui/ScrollView.h"
#include "platform/ads/AdPlayer.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "shop/items/Shelves.h"
#include "shop/items/ShopPurchase.h"
#include "ui/input/TapPause.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

// Other offers move to this place: the next one, and those of the shelves below when a row less is left here.
static void leaveShelf(SceneObject &cell) {
    const auto list = ScrollView::around(cell);
    // Covers the whole scrolled content if there is a list, otherwise just the parent. Both are
    // found through the cell, so this comes before it is destroyed.
    TapPause::On(list ? *list->content() : *cell.parent());
    cell.destroy();
}

struct ChickletShopOffer::StateAdView : ParentState<ChickletShopOffer> {
    void enter(const ValueMap &) override {
        // Another cell's view may have been the last for now.
        AdPlayer::onAfterAdWatch().listen(this, [this] {
            // While the button is off this cell's own purchase is running, and the `ended` of
            // `tapBuy` decides whether the cell leaves.
            if (_m->_buyButton->interactable() && !AdPlayer::IsAvailable(AdPlacementId::Shop))
                leaveShelf(object());
        });
    }
};

// A gate that is passed at once: it either destroys the cell or moves on to `StateAdView`. The
// offer is reported in between, so only cells that stay are counted.
struct ChickletShopOffer::StatePreAdView : MonoState {
    void enter(const ValueMap &) override {
        if (Config::HardwarePlatform() == HardwarePlatform::WebGL || !AdPlayer::IsAvailable(AdPlacementId::Shop))
            return object().destroy();
        AnalyticsWrapper::AdOffer(true, AnalyticsWrapper::AdNetwork::None, "6");
        toState<StateAdView>();
    }
};

REGISTER(ChickletShopOffer, MonoChicklet) {
    field("_costDisplay", &ChickletShopOffer::_costDisplay).required();
    field("_displayState", &ChickletShopOffer::_displayState).required();
    field("_valueTransform", &ChickletShopOffer::_valueTransform);
    field("_buyButton", &ChickletShopOffer::_buyButton).required();
    field("_location", &ChickletShopOffer::_location);
    method("tapBuy", &ChickletShopOffer::tapBuy);
    state<StatePrice>("StatePrice");
    state<StateML>("StateML");
    state<StatePreAdView>("StatePreAdView");
    state<StateAdView>("StateAdView");
    state<StateDisplayML>("StateDisplayML");
    state<StateDisplayMLOne>("StateDisplayMLOne");
    state<StateDisplaySprite>("StateDisplaySprite");
}

void ChickletShopOffer::showPayout(TieInDataSource &data, int bonus) {
    _type = data.type();
    const MarrowenML::Node payout = _type->getMML("payout");
    const auto tokens = Helpers::TokensOf(payout);
    if (!tokens.empty())
        data.set("amount", "x" + Helpers::Grouped(tokens[0]->target() - bonus));
    // An own picture goes before amounts. Without one, a single token gets the display for one
    // amount, and none or several get the other.
    if (!_type->getString("sprite").empty())
        _displayState->toState<StateDisplaySprite>();
    else if (tokens.size() == 1)
        showAmounts<StateDisplayMLOne>(payout);
    else
        showAmounts<StateDisplayML>(payout);
}

void ChickletShopOffer::showPrice(TieInDataSource &data, const Ref<Image> &adIcon) {
    const std::string pricing = _type->getString("pricing");
    const auto product = Shelves::ProductOf(*_type);
    // Only "IAP" items depend on a store product; the rest can be tapped without one. With no
    // product there is also no full price, so its object is hidden whatever the caller set before.
    _buyButton->setInteractable(product || pricing != "IAP");
    if (!product && _valueTransform)
        _valueTransform->setActive(false);
    if (pricing == "IAP") {
        toState<StatePrice>();
        if (_type->getString("value_position") == "Back" && _valueTransform)
            _valueTransform->setSiblingIndex(1);
        if (product)
            Shelves::ShowPrices(data, *product, "percent");
    } else if (pricing == "AdView") {
        Helpers::SetContent(adIcon, "sprites/shop/icon_play_ad");
        toState<StatePreAdView>();
    } else {
        toState<StateML>();
        _costDisplay->show(_type->getMML("cost"), true);
    }
}

void ChickletShopOffer::tapBuy() {
    if (!_buyButton->interactable())
        return;
    AnalyticsWrapper::StoreItemClick(AnalyticsWrapper::StoreType::Premium, std::to_string(_type->id()));
    Helpers::BigDataLog(BigData::Log_type::Metrics, "sales_clicked_manual", object().name());
    _buyButton->setInteractable(false);
    const auto ended = [this](ShopPurchase::End end) {
        _buyButton->setInteractable(true);
        // After an unpaid end the cell stays, so that its view can be tried again.
        if (isIn<StateAdView>() && end != ShopPurchase::End::Unpaid) // one cell sells one view
            leaveShelf(object());
    };
    // `_location` counts only outside `StatePrice`; items for real money give "shop" as their
    // context in whichever cell they stand.
    ShopPurchase::Begin(*this, {.item = _type,
                                .context = isIn<StatePrice>() ? "shop" : _location,
                                .retry = [this] { tapBuy(); },
                                .ended = ended});
}
