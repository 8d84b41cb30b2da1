#include "platform/analytics/AnalyticsWrapper.h"

#include "engine/services/UsageAnalytics.h"
#include "engine/value/Enum.h"

using namespace engine;

void AnalyticsWrapper::StoreOpened(StoreType type, std::string_view source, std::string_view target) {
    Service<UsageAnalytics>::get().log("StoreOpened",
                                       {{"type", enumName(type)}, {"source", source}, {"target", target}});
}

void AnalyticsWrapper::AdOffer(bool rewarded, AdNetwork network, std::string_view placementId) {
    Service<UsageAnalytics>::get().log(
        "AdOffer", {{"rewarded", rewarded}, {"network", enumName(network)}, {"placementId", placementId}});
}

void AnalyticsWrapper::Custom(const std::string &name, const ValueMap &eventData) {
    Service<UsageAnalytics>::get().log(name, eventData);
}
