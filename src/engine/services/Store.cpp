/*
 * Sells products through the Checkout and turns its endings into events. start() must come first,
 * as it fills the product list and listens for deferred payments. Paid purchases go to deliver(),
 * whether bought now, agreed to later or left from an earlier run, and stay with the checkout
 * until confirm() marks them delivered.
 */
#include "engine/services/Store.h"

#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/ValueMap.h"

namespace engine {

static Checkout &checkout() {
    return Service<Checkout>::get();
}

void Store::start(const std::string &name, std::vector<Product> wanted) {
    _name = name;
    products = std::move(wanted);
    for (Product &product : products) {
        product.isAvailable = !product.storeId.empty();
        product.priceText = "$" + convert::decimals(product.price, 2);
    }
    _deferred = checkout().onDeferredPaid.add(nobody, [this](const Checkout::Payment &payment) { deliver(payment); });
    after(0, nobody, [this] {
        if (checkout().ending == Checkout::Ending::Closed)
            return onUnavailable.raise("PurchasingUnavailable");
        // Listed before onReady is raised, so that what its listeners do can't change which
        // payments are delivered here.
        const std::vector<Checkout::Payment> leftOver = checkout().undelivered();
        onReady.raise();
        for (const Checkout::Payment &payment : leftOver)
            deliver(payment);
    });
}

const Store::Product *Store::product(const std::string &id) const {
    const auto found = std::ranges::find(products, id, &Product::id);
    return found == products.end() ? nullptr : &*found;
}

void Store::buy(const std::string &id) {
    const Product *wanted = product(id);
    if (!wanted || !wanted->isAvailable) {
        after(0, nobody, [this, id] { onFailed.raise(id, "ProductUnavailable"); });
        return;
    }
    // The checkout knows a product by its storeId, the listeners by its id. Closed arrives here as
    // Declined, and a Silent ending brings no call.
    checkout().ask(wanted->storeId, [this, id](Checkout::Ending ending, const Checkout::Payment &payment) {
        if (ending == Checkout::Ending::Paid)
            deliver(payment);
        else if (ending == Checkout::Ending::Deferred)
            onDeferred.raise(id);
        else
            onFailed.raise(id, ending == Checkout::Ending::Cancelled ? "UserCancelled" : "PaymentDeclined");
    });
}

void Store::confirm(const Product &purchase) {
    checkout().markDelivered(purchase.transactionId);
}

void Store::restoreTransactions(std::function<void(std::vector<Product>)> answer) {
    after(0, nobody, [this, answer = std::move(answer)] {
        std::vector<Product> purchases;
        // Nothing is marked as delivered here, so the same purchases come again until they are
        // confirmed.
        for (const Checkout::Payment &payment : checkout().undelivered())
            purchases.push_back(purchaseOf(payment));
        answer(std::move(purchases));
    });
}

Store::Product Store::purchaseOf(const Checkout::Payment &payment) const {
    const auto known = std::ranges::find(products, payment.product, &Product::storeId);
    // A payment whose product isn't listed still gives a purchase, with just its store id and a
    // price of 0, so that it can be confirmed.
    Product bought = known == products.end() ? Product{.id = {}, .storeId = payment.product, .price = 0} : *known;
    bought.transactionId = payment.id;
    bought.receipt = json::encode(ValueMap{
        {"Store", _name}, {"TransactionID", payment.id}, {"Payload", ValueMap{{"productId", payment.product}}}});
    return bought;
}

} // namespace engine
