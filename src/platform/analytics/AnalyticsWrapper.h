#pragma once

#include "engine/value/ValueMap.h"

#include <string_view>

// What the analytics services are told about the way players use the game.
// Stand-in: it knows a few events, and tells one service.
class AnalyticsWrapper {
public:
    enum class StoreType { Premium, Soft };
    enum class AdNetwork { None };

    static void StoreOpened(StoreType type, std::string_view source, std::string_view target);
    static void AdOffer(bool rewarded, AdNetwork network, std::string_view placementId);
    static void Custom(const std::string &name, const engine::ValueMap &eventData);
};
