/*
 * Builds the list of providers on the first call, then hands each event or attribute to all of
 * them in turn. Both logging methods call `Init` themselves, so no caller has to do it first.
 */
#include "platform/analytics/AnalyticsManager.h"

#include "core/config/Config.h"
#include "engine/services/Attribution.h"
#include "platform/analytics/AnalyticsProvider.h"

using namespace engine;

static Static<std::vector<std::unique_ptr<AnalyticsProvider>>> providers;
static Static<bool> initialized;

void AnalyticsManager::Init() {
    // The exchange comes first, so the flag is set in the web build too, where the list stays
    // empty.
    if (std::exchange(*initialized, true) || Config::HardwarePlatform() == HardwarePlatform::WebGL)
        return;
    const auto wanted = AnalyticsProvider::namesIn("analytics_providers");
    if (wanted.contains("Adjust") && Service<Attribution>::get().isEnabled())
        providers->push_back(std::make_unique<AttributionAnalyticsProvider>());
    if (wanted.contains("Braze"))
        providers->push_back(std::make_unique<CrmAnalyticsProvider>());
}

void AnalyticsManager::LogEvent(const std::string &eventName, const ValueMap &metaData) {
    Init();
    for (const auto &provider : *providers)
        provider->logEvent(eventName, metaData);
}

void AnalyticsManager::LogAttribute(const std::string &attributeName, const Value &value) {
    Init();
    for (const auto &provider : *providers)
        provider->logAttribute(attributeName, value);
}
