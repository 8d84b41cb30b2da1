// What real-money offers cost, in words for the shop.
#include "core/config/Config.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "shop/purchases/PublishingIAP.h"

#include <cmath>

using namespace engine;

namespace {

// Null also for a product that the store lists but marks as not available. The callers then fall
// back on the dollar columns of the table.
const Store::Product *knownProduct(int typeId) {
    const Store::Product *product = Service<Store>::get().product(std::to_string(typeId));
    return product && product->isAvailable ? product : nullptr;
}

// A missing row counts as 0, which the callers take as "no rate" or "no discount".
float dollars(int typeId, std::string_view column) {
    const auto row = TypeSelect::Select("iaps", typeId);
    return row ? row->getFloat(column) : 0;
}

std::string inDollars(float amount) {
    return "$" + convert::decimals(amount, 2) + " USD";
}

std::string priceText(const Store::Product &product) {
    std::string text = product.priceText;
    // The search starts over after each removal until none is left, so "CDN$ 4.99" becomes "$
    // 4.99". Both callers put the currency's code behind the amount themselves.
    if (Config::DistributionPlatform() == DistributionPlatform::AmazonApps)
        for (std::size_t place; (place = text.find("CDN")) != text.npos;)
            text.erase(place, 3);
    return text;
}

// What stands before the first digit and after the last.
std::pair<std::string, std::string> getCurrencySymbols(const std::string &price) {
    constexpr const char *digits = "0123456789";
    const std::size_t first = price.find_first_of(digits);
    if (first == price.npos)
        return {};
    // "$4.99" gives "$" and an empty suffix, "4,99 €" an empty prefix and " €". Separators between
    // the digits belong to neither.
    return {price.substr(0, first), price.substr(price.find_last_of(digits) + 1)};
}

} // namespace

std::string PublishingIAP::FormattedPrice(int typeId, PriceType priceType) {
    const bool isCharged = priceType == PriceType::Charged;
    // The store's own text serves only for the charged price. What the offer is worth has to be
    // converted.
    if (const Store::Product *product = knownProduct(typeId); product && isCharged)
        return priceText(*product) + " " + product->currency;
    return LocalizedValue(typeId, dollars(typeId, isCharged ? "price_usd" : "value_usd"));
}

std::string PublishingIAP::LocalizedValue(int typeId, float valueUSD) {
    const Store::Product *product = knownProduct(typeId);
    const float priceUSD = dollars(typeId, "price_usd");
    // Without a positive price in dollars there is no rate, and the division below would fail.
    if (!product || priceUSD <= 0)
        return inDollars(valueUSD);
    const auto [prefix, suffix] = getCurrencySymbols(priceText(*product));
    // With a store price of 6.99 for 4.99 dollars, a value of 9.99 becomes 13.99. A prefix that is
    // itself the currency's code, as in "CHF4.99", is dropped, since the code follows anyway.
    return (prefix == product->currency ? "" : prefix) + convert::decimals(product->price / priceUSD * valueUSD, 2) +
           suffix + " " + product->currency;
}

int PublishingIAP::DiscountPercent(int typeId) {
    const float value = dollars(typeId, "value_usd");
    // A price of 4.99 for a value of 9.99 gives 50. A value of 0 would divide by zero, so it means
    // no discount.
    return value == 0 ? 0 : int(std::nearbyint((1 - dollars(typeId, "price_usd") / value) * 100));
}

double PublishingIAP::LocalCurrencyPrice(int typeId) {
    const Store::Product *product = knownProduct(typeId);
    return product ? product->price : dollars(typeId, "price_usd");
}
