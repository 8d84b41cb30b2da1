#pragma once

#include "engine/object/Component.h"

#include <functional>
#include <memory>
#include <string>

class TypeRow;

// Buys one row of "shop_items" in the way that its "pricing" asks for: with real money, for an advertisement, or with
// the game's money. It shows the payout or tells what went wrong, also when the cell has gone meanwhile. The cell only
// keeps a second tap out:
//
//     _buyButton->setInteractable(false);
//     ShopPurchase::Begin(*this, {.item = _type,
//                                 .context = "shop",
//                                 .retry = [this] { tapBuy(); },
//                                 .ended = [this](ShopPurchase::End) { _buyButton->setInteractable(true); }});
namespace ShopPurchase {

enum class End {
    Bought,  // the payout dialog is open
    Refused, // `ShopBuy` was answered with a no
    Unpaid,  // too dear, not watched, or not paid in the store
};

// Both callbacks are dropped once the buyer has gone.
struct Order {
    std::shared_ptr<TypeRow> item;
    std::string context; // where it was bought, for the analytics
    // A price that is too high ends the purchase and offers the missing money; this runs when the player has got it.
    std::function<void()> retry;
    std::function<void(End)> ended; // once, perhaps at once
    bool holdsAnswers = true;       // so that the counters wait for the payout dialog; see `PayoutHold`
};

void Begin(engine::Component &buyer, Order order);
// For the game's start: fetches the item of an advertisement that was watched when the game or the network went away.
void ClaimOwedItem();

} // namespace ShopPurchase
