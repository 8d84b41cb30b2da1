/*
 * Shows an offer with either its store price or its cost in the game, and buys it on a tap.
 * `process` keeps the row in `_type` for `tapBuy`. Whether the item has a store product decides
 * both which amount is visible and how long the dialog may be paused. The end of the purchase
 * gives the dialog its input back, and closes it if the item was bought.
 */
#include "shop/currencies/ChickletQuickBuyOption.h"

#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "shop/currencies/ModalQuickBuy.h"
#include "shop/items/Shelves.h"
#include "shop/items/ShopPurchase.h"
#include "shop/purchases/PublishingIAP.h"
#include "ui/rewards/MLDisplay.h"

using namespace engine;

REGISTER(ChickletQuickBuyOption, MonoChicklet) {
    field("_amountML", &ChickletQuickBuyOption::_amountML).required();
    field("_amountIAP", &ChickletQuickBuyOption::_amountIAP).required();
    method("tapBuy", &ChickletQuickBuyOption::tapBuy);
}

TieInDataSource ChickletQuickBuyOption::process(TieInDataSource data) {
    _type = data.type();
    // The first token of the payout lends its picture only where the row has none of its own.
    if (const auto paid = Helpers::FirstToken(_type->getMML("payout")); paid && _type->getString("sprite").empty())
        data.set("sprite", Helpers::GetSprite(*paid));
    const auto product = Shelves::ProductOf(*_type);
    _amountML->object().setActive(!product);
    _amountIAP->object().setActive(product != nullptr);
    if (product)
        _amountIAP->setText(PublishingIAP::FormattedPrice(product->id(), PublishingIAP::PriceType::Charged));
    else
        _amountML->show(_type->getMML("cost"));
    return data;
}

// The dialog takes no input meanwhile: nothing is bought twice, and it can't be closed before the goods have come. But
// a store may take minutes to answer, and by itself sells one thing at a time.
void ChickletQuickBuyOption::tapBuy() {
    AnalyticsWrapper::StoreItemClick(AnalyticsWrapper::StoreType::Premium, std::to_string(_type->id()),
                                     {{"source", "quick_buy"}});
    const auto dialog = object().componentAbove<ModalQuickBuy>();
    const float longestPause = Shelves::ProductOf(*_type) ? 15 : 0; // 0 is without an end
    // The pause starts while this capture is initialised, so it is in force before `Begin` runs.
    // `resume` lifts it whatever the end was.
    const auto ended = [dialog, resume = dialog->interactabilityPause(longestPause)](ShopPurchase::End end) {
        resume();
        if (end == ShopPurchase::End::Bought)
            dialog->closeAfterPayout();
    };
    ShopPurchase::Begin(
        *this,
        {.item = _type, .context = "quick_buy", .retry = [this] { tapBuy(); }, .ended = ended, .holdsAnswers = false});
}
