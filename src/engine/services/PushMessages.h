#pragma once

#include "engine/base/Event.h"
#include "engine/services/Service.h"
#include "engine/value/ValueMap.h"

#include <string>
#include <vector>

namespace engine {

// Notifications that reach the player outside the game, and messages of the customer service within it.
class PushMessages {
public:
    struct Message {
        ValueMap data; // what the sender added
        std::string body;
    };

    virtual ~PushMessages() = default;

    // Begins to listen: the events may follow.
    virtual void start() {
        if (!token.empty())
            after(0, nobody, [this] { onToken.raise(token); });
    }
    virtual void setUser(const std::string &id) { user = id; }
    // Shows the system's question.
    virtual void askPermission(Owner owner, std::function<void(bool)> answer) {
        answerLater(std::move(owner), std::move(answer), allows);
    }
    virtual void subscribe(bool wanted) { subscribed = wanted; }
    virtual void showMessagesInGame(bool) {}
    virtual void logEvent(const std::string &name, const ValueMap &) { events.push_back(name); }
    virtual void logPurchase(const std::string &, const std::string &, double) { events.push_back("purchase"); }
    // Of the player. The service keeps it as what it is: a whole number, a fraction, a text or a flag.
    virtual void setAttribute(const std::string &name, const Value &value) { attributes.set(name, value); }

    Event<std::string> onToken; // the device's address for notifications
    Event<Message> onReceived;
    Event<Message> onOpened;

    // The stand-in's answers, and what it was told.
    std::string token;
    bool allows = true;
    std::string user;
    bool subscribed = false;
    std::vector<std::string> events;
    ValueMap attributes;
};

} // namespace engine
