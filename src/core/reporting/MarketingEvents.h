#pragma once

#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>

class TypeRow;

// What the social network and the attribution service hear of a player's progress.
namespace Helpers {

void LogFacebookLevelEvent(int level, engine::ValueMap parameters = {});
void LogFacebookTutorialEvent(std::string_view contentData, engine::ValueMap parameters = {});

void AttributionEvent(const std::string &token);
// With the token that a row of a game table has for this store, if it has one.
void AttributionEventOf(const TypeRow &row);
void AttributionRevenueEvent(double revenue, std::string_view currency, std::string_view transactionId);

// Letters, digits and "_", and no digit in front.
std::string ToAnalyticsSafeName(std::string_view name);

} // namespace Helpers
