#pragma once

#include "engine/services/Checkout.h"

namespace engine {

// The phone's store, where players pay with real money. All products are used up by their purchase. The stand-in pays
// at the `Checkout`, which says how that ends.
class Store {
public:
    struct Product {
        std::string id;      // the game's own
        std::string storeId; // the store's; a product without one isn't available
        double price = 0.99; // the store puts the player's own in its place
        std::string currency = "USD";
        std::string priceText = {};
        bool isAvailable = true;
        // Of a purchase:
        std::string transactionId = {};
        std::string receipt = {};
    };

    virtual ~Store() = default;

    virtual bool takesRealMoney() const { return false; }
    // Ends with `onReady` or `onUnavailable`. The name is that of the store, for its receipts.
    virtual void start(const std::string &name, std::vector<Product> wanted);
    // Null when the store doesn't know it.
    const Product *product(const std::string &id) const;
    // Ends with `onPurchase`, `onFailed` or `onDeferred`. While a purchase of the product is unconfirmed, that one is
    // delivered again and nothing is charged.
    virtual void buy(const std::string &id);
    // The game has booked the purchase; until then the store delivers it again at every start.
    virtual void confirm(const Product &purchase);
    // Answers with the purchases that are paid and unconfirmed.
    virtual void restoreTransactions(std::function<void(std::vector<Product>)> answer);

    Event<> onReady;
    Event<std::string> onUnavailable; // why
    // A paid purchase, also one that was left from an earlier run: of that only the store's id may be known.
    Event<Product> onPurchase;
    Event<std::string, std::string> onFailed; // the product's id, and why
    Event<std::string> onDeferred;            // the product's id; `onPurchase` may follow at any time

    std::vector<Product> products;

private:
    Product purchaseOf(const Checkout::Payment &payment) const;
    void deliver(const Checkout::Payment &payment) { onPurchase.raise(purchaseOf(payment)); }

    std::string _name;
    Subscription _deferred;
};

} // namespace engine
