#pragma once

#include "engine/base/Event.h"
#include "engine/services/Service.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {

// Where the stand-ins for the stores and for web payments take the player's money, which is play money. Like a real
// one it remembers each payment, also through a restart, until the game has delivered what was bought.
class Checkout {
public:
    enum class Ending {
        Paid,
        Cancelled,
        Declined,
        Deferred, // somebody has to agree first, and does after `secondsDeferred` or before the next start
        Silent,   // paid, but the game isn't told before its next start
        Closed,   // the store doesn't even start
    };
    struct Payment {
        std::string id; // no other payment has it, on any device
        std::string product;
        bool isDeferred = false; // nobody has agreed yet
    };
    using Answer = std::function<void(Ending, const Payment &)>; // an empty payment when nothing was taken

    Checkout();

    // While a payment for the product is deferred or undelivered, that is the answer, and no second one is taken.
    void ask(const std::string &product, Answer answer);
    std::vector<Payment> undelivered() const; // those that are through
    void markDelivered(const std::string &paymentId);
    int payments() const { return _payments; } // all that were ever taken on this device

    Event<Payment> onDeferredPaid;

    Ending ending = Ending::Paid;
    float seconds = 0.5f; // that the player takes to decide
    float secondsDeferred = 30;

private:
    std::optional<Payment> take(const std::string &product, bool isDeferred);
    void agreeTo(const std::string &paymentId);

    std::vector<Payment> _undelivered;
    int _payments = 0;
};

} // namespace engine
