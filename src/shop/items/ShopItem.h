#pragma once

#include "core/states/StateMachine.h"
#include "shop/sales/SalePackages.h"
#include "ui/binding/TieInDataSource.h"

class MarrowenML;

// One offer of a `ShopDisplay`: a row of "shop_items", or a sale. It knows whether the player may buy it now, and what
// its cell shall show. Its state is its kind of pricing, and never changes. It buys nothing; see `ShopPurchase`.
class ShopItem : public StateMachine {
public:
    enum class ItemType { Sale, AdView, IAP, MML, None };

    explicit ShopItem(int id); // without such a row it is never available
    explicit ShopItem(const std::shared_ptr<SalePackages::Sale> &sale);
    ~ShopItem() override;

    // Whether the price can be afforded plays no part.
    bool available() const;
    void checkAvailable();
    int priority() const;
    // The row's "display_content" and columns, "payout", "shop_item", and what the pricing adds: "cost" or "price",
    // "value", "discount" (a flag) and "discountAmount".
    TieInDataSource getDataSource();

    engine::Event<> onUpdateAvailablilty;
    engine::Event<std::shared_ptr<MarrowenML>> onUpdateMML; // its requirement has made progress

private:
    struct ParentState;
    struct StateSale;
    struct StateAdView;
    struct StateIAP;
    struct StateMML;

    ParentState *pricing() const; // null for an id without a row

    std::shared_ptr<TypeRow> _type;    // null for an offer made from a sale
    std::shared_ptr<MarrowenRow> _row; // the player's, which counts the purchases
    engine::ValueMap _displayContent;
    ItemType _offeringType = ItemType::None;
};
