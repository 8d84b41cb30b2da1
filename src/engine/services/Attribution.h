#pragma once

#include "engine/base/Event.h"
#include "engine/services/Service.h"

#include <string>
#include <vector>

namespace engine {

// The service that tells which advertisement brought a player.
class Attribution {
public:
    struct Happening {
        std::string token;
        double revenue = 0;
        std::string currency; // empty without revenue
        std::string transactionId;
    };
    struct Failure {
        std::string deviceId, message, response;
    };

    virtual ~Attribution() = default;

    // Ends with `onTracked` or `onFailed`.
    virtual void start(const std::string &) {
        enabled = true;
        after(0, nobody, [this] { onTracked.raise(); });
    }
    virtual bool isEnabled() const { return enabled; }
    virtual std::string id() const { return attributionId; } // empty until it is known
    virtual void track(const Happening &happening) { tracked.push_back(happening); }

    Event<> onTracked;
    Event<Failure> onFailed;

    // The stand-in's answers, and what it was told.
    bool enabled = false;
    std::string attributionId;
    std::vector<Happening> tracked;
};

} // namespace engine
