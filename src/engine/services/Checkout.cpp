/*
 * Takes play payments, remembers them and answers the buyer after a delay. They stand both in
 * memory and in a JSON file, the books, which also holds a running count. ask() enters a payment
 * through take(), agreeTo() later releases a deferred one, and markDelivered() strikes it from
 * both. Each change starts from what the books say at that moment, since other windows write them
 * too.
 */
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

ValueMap read(const std::optional<std::string> &books) {
    return json::decode(books.value_or("{}")).map();
}

// What other windows of the game have taken or delivered stands in the same books.
Folder::Writing enter(const std::function<void(ValueMap &books)> &entry) {
    return Folder::persistent().update(file, [&](const auto &text) {
        ValueMap books = read(text);
        entry(books);
        return json::encode(books);
    });
}

} // namespace

Checkout::Checkout() {
    const ValueMap books = read(Folder::persistent().read(file));
    _payments = int(books["payments"].integer());
    // The books don't note that a payment was deferred, so one left from an earlier run counts as
    // agreed to.
    for (const Value &payment : books["undelivered"].list())
        _undelivered.push_back({payment["id"].text(), payment["product"].text()});
}

void Checkout::ask(const std::string &product, Answer answer) {
    if (const auto earlier = std::ranges::find(_undelivered, product, &Payment::product);
        earlier != _undelivered.end()) {
        // The answer comes in a later frame and gets a copy, since the payment may have left the
        // list by then.
        after(0, nobody,
              [answer, payment = *earlier] { answer(payment.isDeferred ? Ending::Deferred : Ending::Paid, payment); });
        return;
    }
    // `ending` is copied now, so changing the field while the player decides doesn't touch this
    // purchase.
    after(seconds, nobody, [this, product, answer = std::move(answer), ending = ending] {
        if (ending == Ending::Cancelled)
            return answer(ending, {});
        const bool isDeclined = ending == Ending::Declined || ending == Ending::Closed;
        const auto payment = isDeclined ? std::nullopt : take(product, ending == Ending::Deferred);
        if (!payment)
            return answer(Ending::Declined, {});
        if (payment->isDeferred)
            after(secondsDeferred, nobody, [this, id = payment->id] { agreeTo(id); });
        // Silent leaves the payment undelivered without a word; asking for the product again finds
        // it and answers Paid.
        if (ending != Ending::Silent)
            answer(ending, *payment);
    });
}

void Checkout::agreeTo(const std::string &paymentId) {
    const auto payment = std::ranges::find(_undelivered, paymentId, &Payment::id);
    if (payment == _undelivered.end())
        return;
    payment->isDeferred = false;
    // Raised with a copy, because a listener may call markDelivered() and so erase the element.
    onDeferredPaid.raise(Payment(*payment));
}

std::vector<Checkout::Payment> Checkout::undelivered() const {
    std::vector<Payment> paid = _undelivered;
    std::erase_if(paid, [](const Payment &payment) { return payment.isDeferred; });
    return paid;
}

void Checkout::markDelivered(const std::string &paymentId) {
    if (std::erase_if(_undelivered, [&](const Payment &payment) { return payment.id == paymentId; }) == 0)
        return;
    // Strikes only this id, so that payments which other windows have entered stay.
    enter([&](ValueMap &books) {
        ValueList left;
        for (const Value &payment : books["undelivered"].list())
            if (payment["id"].text() != paymentId)
                left.add(payment);
        books.set("undelivered", left);
    });
}

// What can't be remembered isn't taken.
std::optional<Checkout::Payment> Checkout::take(const std::string &product, bool isDeferred) {
    const Payment payment{newPaymentId(), product, isDeferred};
    std::int64_t payments = 0;
    // The count goes on from the books, not from _payments: if another window has raised it from 4
    // to 5, this payment makes it 6.
    const Folder::Writing entry = enter([&](ValueMap &books) {
        payments = books["payments"].integer() + 1;
        ValueList undelivered = books["undelivered"].list();
        undelivered.add(ValueMap{{"id", payment.id}, {"product", product}});
        books.set("payments", payments);
        books.set("undelivered", undelivered);
    });
    // Looking at the file waits for the disk, which may refuse it only at the end.
    const bool isEntered = Folder::persistent().exists(file) && entry;
    if (!isEntered)
        return {};
    _payments = int(payments);
    return _undelivered.emplace_back(payment);
}

} // namespace engine
