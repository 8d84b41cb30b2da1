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
    if (const auto earlier = std::ranges::find(_undelivered, product, &Payment::product);
        earlier != _undelivered.end()) {
        after(0, nobody,
              [answer, payment = *earlier] { answer(payment.isDeferred ? Ending::Deferred : Ending::Paid, payment); });
        return;
    }
    after(seconds, nobody, [this, product, answer = std::move(answer), ending = ending] {
        if (ending == Ending::Cancelled)
            return answer(ending, {});
        const bool isDeclined = ending == Ending::Declined || ending == Ending::Closed;
        const auto payment = isDeclined ? std::nullopt : take(product, ending == Ending::Deferred);
        if (!payment)
            return answer(Ending::Declined, {});
        if (payment->isDeferred)
            after(secondsDeferred, nobody, [this, id = payment->id] { agreeTo(id); });
        if (ending != Ending::Silent)
            answer(ending, *payment);
    });
}

void Checkout::agreeTo(const std::string &paymentId) {
    const auto payment = std::ranges::find(_undelivered, paymentId, &Payment::id);
    if (payment == _undelivered.end())
        return;
    payment->isDeferred = false;
    onDeferredPaid.raise(Payment(*payment));
}

std::vector<Checkout::Payment> Checkout::undelivered() const {
    std::vector<Payment> paid = _undelivered;
    std::erase_if(paid, [](const Payment &payment) { return payment.isDeferred; });
    return paid;
}

void Checkout::markDelivered(const std::string &paymentId) {
    if (std::erase_if(_undelivered, [&](const Payment &payment) { return payment.id == paymentId; }))
        save();
}

// What can't be remembered isn't taken.
std::optional<Checkout::Payment> Checkout::take(const std::string &product, bool isDeferred) {
    _undelivered.push_back({newPaymentId(), product, isDeferred});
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
