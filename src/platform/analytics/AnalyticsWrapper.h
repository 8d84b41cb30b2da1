#pragma once

#include <string_view>

// What the analytics services are told about the way players use the game.
// Stand-in: it knows one event, and tells one service.
class AnalyticsWrapper {
public:
    enum class StoreType { Premium, Soft };

    static void StoreOpened(StoreType type, std::string_view source, std::string_view target);
};
