#pragma once

#include "engine/value/ValueMap.h"

#include <string>

// Passes the game's own events, such as a purchase, to the providers that the setting "analytics_providers" lists. Each
// of them drops what its own setting doesn't name. The web build has none.
class AnalyticsManager {
public:
    // An empty map is an event without data.
    static void LogEvent(const std::string &eventName, const engine::ValueMap &metaData = {});
    // Tells something that is so about the player. The value is a number, a text or a flag.
    static void LogAttribute(const std::string &attributeName, const engine::Value &value);
    // Chooses the providers, once a process. The first event does it.
    static void Init();
};
