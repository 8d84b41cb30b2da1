#include "engine/services/Checkout.h"

#include "engine/device/Folder.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <random>

namespace engine {

namespace {

constexpr std::string_view file = "checkout.json";

// Not from the game's random source: two devices may have the same seed.
std::string newPaymentId() {
    std::random_device chance;
    return std::to_string(chance()) + "-" + std::to_string(chance()) + "-" + std::to_string(chance());
}

} // namespace

Checkout::Checkout() {
    const Value books = json::decode(Folder::persistent().read(file).value_or("{}"));
    _payments = int(books["payments"].integer());
    for (const Value &payment : books["undelivered"].list())
        _undelivered.push_back({payment["id"].text(), payment["product"].text()});
}

void Checkout::ask(const std::string &product, Answer answer) {
    after(seconds, nobody, [this, product, answer = std::move(answer), ending = ending] {
        if (ending == Ending::Cancelled)
            return answer(ending, {});
        const auto payment = ending == Ending::Declined || ending == Ending::Closed ? std::nullopt : take(product);
        if (!payment)
            return answer(Ending::Declined, {});
        if (ending == Ending::Deferred)
            after(secondsDeferred, nobody, [this, payment] { onDeferredPaid.raise(*payment); });
        if (ending != Ending::Silent)
            answer(ending, *payment);
    });
}

void Checkout::markDelivered(const std::string &paymentId) {
    if (std::erase_if(_undelivered, [&](const Payment &payment) { return payment.id == paymentId; }))
        save();
}

// What can't be remembered isn't taken.
std::optional<Checkout::Payment> Checkout::take(const std::string &product) {
    _undelivered.push_back({newPaymentId(), product});
    ++_payments;
    if (save())
        return _undelivered.back();
    _undelivered.pop_back();
    --_payments;
    return {};
}

bool Checkout::save() const {
    ValueList undelivered;
    for (const Payment &payment : _undelivered)
        undelivered.add(ValueMap{{"id", payment.id}, {"product", payment.product}});
    return Folder::persistent().write(file,
                                      json::encode(ValueMap{{"payments", _payments}, {"undelivered", undelivered}}));
}

} // namespace engine
