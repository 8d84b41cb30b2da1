#pragma once

#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>

// What the social network and the attribution service hear of a player's progress.
namespace Helpers {

void LogFacebookLevelEvent(int level, engine::ValueMap parameters = {});
void LogFacebookTutorialEvent(std::string_view contentData, engine::ValueMap parameters = {});

void AttributionEvent(const std::string &token);
void AttributionRevenueEvent(double revenue, std::string_view currency, std::string_view transactionId);

// Letters, digits and "_", and no digit in front.
std::string ToAnalyticsSafeName(std::string_view name);

} // namespace Helpers
