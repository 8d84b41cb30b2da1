#pragma once

#include "engine/value/ValueMap.h"

#include <set>
#include <string>

// One outside service that `AnalyticsManager` tells of events. It reads its settings once, when it is made.
class AnalyticsProvider {
public:
    virtual ~AnalyticsProvider() = default;
    virtual void logEvent(const std::string & /*eventName*/, const engine::ValueMap & /*metaData*/) {}
    virtual void logAttribute(const std::string & /*attributeName*/, const engine::Value & /*value*/) {}

    // The texts of a setting that is a JSON list; none when it is missing.
    static std::set<std::string> namesIn(std::string_view setting);
};

// Tells the attribution service of the events for which the setting "adjust_tokens" has a token.
class AttributionAnalyticsProvider : public AnalyticsProvider {
public:
    AttributionAnalyticsProvider();
    void logEvent(const std::string &eventName, const engine::ValueMap &metaData) override;

private:
    engine::Value tokens; // by event name
};

// Tells the customer-messaging service of what the settings "braze_events" and "braze_attributes" list.
class CrmAnalyticsProvider : public AnalyticsProvider {
public:
    void logEvent(const std::string &eventName, const engine::ValueMap &metaData) override;
    void logAttribute(const std::string &attributeName, const engine::Value &value) override;

private:
    std::set<std::string> events = namesIn("braze_events");
    std::set<std::string> attributes = namesIn("braze_attributes");
};
