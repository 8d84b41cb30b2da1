#pragma once

#include "engine/base/Event.h"
#include "engine/services/Service.h"

#include <algorithm>
#include <string>
#include <vector>

namespace engine {

// The phone's store, where players pay with real money. All products are used up by their purchase.
class Store {
public:
    struct Product {
        std::string id;      // the game's own
        std::string storeId; // the store's
        bool isAvailable = true;
        std::string priceText = "$0.99";
        std::string currency = "USD";
        double price = 0.99;
        // Of the newest purchase:
        std::string transactionId = {};
        std::string receipt = {};
    };

    virtual ~Store() = default;

    // Ends with `onReady` or `onUnavailable`.
    virtual void start(std::vector<Product> wanted) {
        products = std::move(wanted);
        after(0, nobody, [this] { unavailable.empty() ? onReady.raise() : onUnavailable.raise(unavailable); });
    }
    // None when the store doesn't know it.
    virtual const Product *product(const std::string &id) const {
        const auto found =
            std::find_if(products.begin(), products.end(), [&](const Product &one) { return one.id == id; });
        return found == products.end() ? nullptr : &*found;
    }
    // Ends with `onPurchase` or `onFailed`.
    virtual void buy(const std::string &id) {
        after(0, nobody, [this, id] { refusal.empty() ? deliver(id) : onFailed.raise(id, refusal); });
    }
    // The game has booked the purchase; until then the store delivers it again at every start.
    virtual void confirm(const std::string &id) { std::erase(unconfirmed, id); }

    Event<> onReady;
    Event<std::string> onUnavailable; // why
    // A paid purchase, also one that was left from an earlier run.
    Event<Product> onPurchase;
    Event<std::string, std::string> onFailed; // the product's id, and why

    // The stand-in's answers: empty when all goes well.
    std::string unavailable;
    std::string refusal;
    std::vector<Product> products;
    std::vector<std::string> unconfirmed;

    void deliver(const std::string &id) {
        const Product *known = product(id);
        if (!known)
            return onFailed.raise(id, "ProductUnavailable");
        Product bought = *known;
        bought.transactionId = "transaction" + std::to_string(++_purchases);
        bought.receipt = "receipt of " + bought.transactionId;
        unconfirmed.push_back(id);
        onPurchase.raise(bought);
    }

private:
    int _purchases = 0;
};

} // namespace engine
