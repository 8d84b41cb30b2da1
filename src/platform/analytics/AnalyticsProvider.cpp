/*
 * Filters events by the settings and translates the rest for two services. The attribution
 * provider swaps the event's name for a token and passes on no data but the revenue. The messaging
 * provider keeps the name, and sends a purchase in a form of its own.
 */
#include "platform/analytics/AnalyticsProvider.h"

#include "core/config/Config.h"
#include "core/config/Settings.h"
#include "engine/services/Attribution.h"
#include "engine/services/PushMessages.h"
#include "engine/value/Convert.h"
#include "engine/value/ValueList.h"

using namespace engine;
using convert::toDouble;
using convert::toText;

std::set<std::string> AnalyticsProvider::namesIn(std::string_view setting) {
    std::set<std::string> names;
    const ListOrNone listed = Helpers::settingList(setting);
    for (const Value &name : listed.list())
        names.insert(toText(name));
    return names;
}

AttributionAnalyticsProvider::AttributionAnalyticsProvider() : tokens(Helpers::settingDictionary("adjust_tokens")) {}

void AttributionAnalyticsProvider::logEvent(const std::string &eventName, const ValueMap &metaData) {
    const bool isAmazon = Config::DistributionPlatform() == DistributionPlatform::AmazonApps;
    // On Amazon `purchase` is looked up as `amazon_purchase`. Without a token under that name the
    // event is dropped, even if plain `purchase` has one.
    const std::string name = isAmazon ? "amazon_" + eventName : eventName;
    if (!tokens.isMap() || !tokens.map().has(name))
        return;
    Attribution::Happening happening{toText(tokens[name]), 0, "", ""};
    // The revenue goes along only as a complete set. If one of the three keys is missing, the
    // event is still tracked, with revenue 0 and empty texts.
    if (metaData.has("revenue") && metaData.has("currency") && metaData.has("transactionId")) {
        happening.revenue = toDouble(metaData["revenue"]);
        happening.currency = toText(metaData["currency"]);
        happening.transactionId = toText(metaData["transactionId"]);
    }
    Service<Attribution>::get().track(happening);
}

void CrmAnalyticsProvider::logEvent(const std::string &eventName, const ValueMap &metaData) {
    if (!events.contains(eventName))
        return;
    PushMessages &service = Service<PushMessages>::get();
    // Only a purchase with data takes the special form. One with an empty map is logged like other
    // events.
    if (eventName != "purchase" || metaData.empty())
        service.logEvent(eventName, metaData);
    else if (metaData.has("iap_id") && metaData.has("currencyCode") && metaData.has("price"))
        service.logPurchase(toText(metaData["iap_id"]), toText(metaData["currencyCode"]), toDouble(metaData["price"]));
}

void CrmAnalyticsProvider::logAttribute(const std::string &attributeName, const Value &value) {
    if (attributes.contains(attributeName) && !value.isNone() && !value.isList() && !value.isMap())
        Service<PushMessages>::get().setAttribute(attributeName, value);
}
