/*
 * Passes milestones and purchases on to the social network, the analytics and the attribution
 * service. The Facebook events go out without a check here, while the attribution events need
 * isAttributed: a platform other than WebGL and a token in the configuration. AttributionEventOf
 * picks the token from a table row and leaves the rest to AttributionEvent.
 */
#include "core/reporting/MarketingEvents.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "data/tables/TypeRow.h"
#include "engine/services/Attribution.h"
#include "engine/services/SocialNetwork.h"
#include "platform/analytics/AnalyticsManager.h"

using namespace engine;

static bool isAttributed() {
    return Config::HardwarePlatform() != HardwarePlatform::WebGL && !Helpers::AttributionToken().empty();
}

void Helpers::LogFacebookLevelEvent(int level, ValueMap parameters) {
    parameters.set("fb_level", level);
    Service<SocialNetwork>::get().logEvent("fb_mobile_level_achieved", 1, parameters);
}

void Helpers::LogFacebookTutorialEvent(std::string_view contentData, ValueMap parameters) {
    parameters.set("fb_content_type", contentData);
    Service<SocialNetwork>::get().logEvent("fb_mobile_tutorial_completion", 1, parameters);
}

void Helpers::AttributionEvent(const std::string &token) {
    if (!isAttributed())
        return;
    AnalyticsManager::LogEvent(token);
    Service<Attribution>::get().track({token, 0, "", ""});
}

void Helpers::AttributionEventOf(const TypeRow &row) {
    const bool isAmazon = Config::DistributionPlatform() == DistributionPlatform::AmazonApps;
    // Each store has its own column, and an empty one means no event: there is no falling back to
    // the other column.
    if (const std::string token = row.getString(isAmazon ? "amazon_adjust_token" : "adjust_token"); !token.empty())
        AttributionEvent(token);
}

void Helpers::AttributionRevenueEvent(double revenue, std::string_view currency, std::string_view transactionId) {
    // On by default: only a setting of 0 turns it off.
    if (settingInt("log_purchase_adjust", 1) != 0 && isAttributed())
        AnalyticsManager::LogEvent("adjust_revenue_token",
                                   {{"revenue", revenue}, {"currency", currency}, {"transactionId", transactionId}});
}

std::string Helpers::ToAnalyticsSafeName(std::string_view name) {
    const auto isDigit = [](char character) { return character >= '0' && character <= '9'; };
    std::string safe;
    for (const char character : name) {
        // Setting this bit turns 'A' to 'Z' into small letters, so one range test covers both
        // cases; no other ASCII character lands in that range. The test uses the changed
        // character, but the original is appended, which keeps its case.
        const char small = char(character | 0x20);
        if ((small >= 'a' && small <= 'z') || isDigit(character))
            safe += character;
        else if (character == ' ' || character == '_')
            safe += '_';
    }
    // "3 Big-Wins!" becomes "3_BigWins" and then "fire_3_BigWins". The test for empty comes first
    // because front() needs a character.
    return !safe.empty() && isDigit(safe.front()) ? "fire_" + safe : safe;
}
