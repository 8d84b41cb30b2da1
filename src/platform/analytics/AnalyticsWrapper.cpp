#include "platform/analytics/AnalyticsWrapper.h"

#include "engine/services/UsageAnalytics.h"
#include "engine/value/Enum.h"

using namespace engine;

static void logStandard(const std::string &name, ValueMap arguments, const ValueMap &eventData) {
    for (const auto [key, value] : eventData)
        arguments.set(key, value);
    Service<UsageAnalytics>::get().log(name, arguments);
}

void AnalyticsWrapper::StoreOpened(StoreType type, std::string_view source, std::string_view target) {
    logStandard("StoreOpened", {{"type", enumName(type)}}, {{"source", source}, {"target", target}});
}

void AnalyticsWrapper::StoreItemClick(StoreType type, std::string_view itemId, const ValueMap &eventData) {
    logStandard("StoreItemClick", {{"type", enumName(type)}, {"itemId", itemId}}, eventData);
}

void AnalyticsWrapper::ItemAcquired(AcquisitionType type, std::string_view transactionContext, float amount,
                                    std::string_view itemId, const ValueMap &eventData) {
    logStandard("ItemAcquired",
                {{"type", enumName(type)}, {"context", transactionContext}, {"amount", amount}, {"itemId", itemId}},
                eventData);
}

void AnalyticsWrapper::AdOffer(bool rewarded, AdNetwork network, std::string_view placementId,
                               const ValueMap &eventData) {
    logStandard("AdOffer", {{"rewarded", rewarded}, {"network", enumName(network)}, {"placementId", placementId}},
                eventData);
}

void AnalyticsWrapper::PushNotificationEnable() {
    Service<UsageAnalytics>::get().log("PushNotificationEnable", {});
}

void AnalyticsWrapper::Custom(const std::string &name, const ValueMap &eventData) {
    Service<UsageAnalytics>::get().log(name, eventData);
}
