#pragma once

#include "engine/value/ValueMap.h"

#include <string_view>

// The standard events of the service that counts how the game is used. For the game's own events, which go to other
// services, see `AnalyticsManager`.
class AnalyticsWrapper {
public:
    enum class StoreType { Premium, Soft };
    enum class AcquisitionType { Premium, Soft };
    enum class AdNetwork { None };

    static void StoreOpened(StoreType type, std::string_view source, std::string_view target);
    static void StoreItemClick(StoreType type, std::string_view itemId, const engine::ValueMap &eventData = {});
    static void ItemAcquired(AcquisitionType type, std::string_view transactionContext, float amount,
                             std::string_view itemId, const engine::ValueMap &eventData = {});
    static void AdOffer(bool rewarded, AdNetwork network, std::string_view placementId,
                        const engine::ValueMap &eventData = {});
    static void PushNotificationEnable();
    static void Custom(const std::string &name, const engine::ValueMap &eventData);
};
