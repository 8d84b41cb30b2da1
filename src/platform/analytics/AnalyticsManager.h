#pragma once

#include "engine/services/UsageAnalytics.h"

#include <string>

// Tells the analytics services what happens in the game.
// Stand-in: it passes events to one service, whatever the settings say.
class AnalyticsManager {
public:
    static void LogEvent(const std::string &name, const engine::ValueMap &values = {}) {
        engine::Service<engine::UsageAnalytics>::get().log(name, values);
    }
};
