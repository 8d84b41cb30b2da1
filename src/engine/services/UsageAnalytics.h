#pragma once

#include "engine/services/Service.h"
#include "engine/value/ValueMap.h"

#include <string>
#include <vector>

namespace engine {

// The service that counts how the game is used: stores opened, items acquired, offers seen.
class UsageAnalytics {
public:
    virtual ~UsageAnalytics() = default;

    virtual void log(const std::string &name, const ValueMap &) { events.push_back(name); }
    virtual bool isOptedOut() const { return optedOut; }
    // The address of the player's own privacy page, or an error.
    virtual void privacyPage(Owner owner, std::function<void(std::string address, std::string error)> answer) {
        answerLater(std::move(owner), std::move(answer), page, std::string(page.empty() ? "not on this device" : ""));
    }

    // The stand-in's answers, and what it was told.
    bool optedOut = false;
    std::string page;
    std::vector<std::string> events;
};

} // namespace engine
