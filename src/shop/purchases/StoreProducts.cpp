/*
 * Translates between rows of the table "iaps" and products of the store, in both directions.
 * Wanted lists the active rows under their row number, and TypeIdOf takes a delivered purchase
 * back to its row, first by that number and then by the store's own id. Both go by the same list
 * of columns, so they agree on which column belongs to which store.
 */
#include "shop/purchases/StoreProducts.h"

#include "core/config/Config.h"
#include "core/reporting/Logging.h"
#include "data/tables/TypeSelect.h"

#include <set>

using namespace engine;

namespace {

constexpr std::pair<DistributionPlatform, std::string_view> columns[] = {
    {DistributionPlatform::AppleAppStore, "itunes_package"},
    {DistributionPlatform::GooglePlay, "play_package"},
    {DistributionPlatform::AmazonApps, "amazon_package"},
};

} // namespace

std::vector<Store::Product> StoreProducts::Wanted() {
    std::vector<Store::Product> products;
    std::set<std::pair<DistributionPlatform, std::string>> taken;
    for (const auto &row : *TypeSelect::Select("iaps")) {
        if (row->getInt("active") != 1)
            continue;
        const std::size_t takenBefore = taken.size();
        std::string storeId;
        for (const auto &[store, column] : columns) {
            const std::string id = row->getString(column);
            // Ids are claimed for every store in the list, not just the present one, so the same
            // rows are left on each platform.
            if (id.empty() || !taken.emplace(store, id).second)
                continue;
            Helpers::Log("PublishingIAP - IAP Adding " + id);
            if (store == Config::DistributionPlatform())
                storeId = id;
        }
        // One newly claimed id in any store is enough. If it isn't one of the present store, the
        // product goes out with an empty store id.
        if (taken.size() > takenBefore)
            products.push_back({std::to_string(row->id()), storeId, row->getFloat("price_usd")});
    }
    Helpers::Log("PublishingIAP - IAP Sending " + std::to_string(products.size()) + " products");
    return products;
}

int StoreProducts::TypeIdOf(const Store::Product &purchase) {
    // What is on sale goes before a retired row with the same id of the store.
    if (const auto row = purchase.id.empty() ? nullptr : TypeSelect::Select("iaps", purchase.id))
        return row->id();
    // Reached when the purchase carries no row number or one without a row. A platform that has no
    // column here ends with 0.
    for (const auto &[store, column] : columns)
        if (store == Config::DistributionPlatform())
            for (const auto &row : *TypeSelect::Select("iaps"))
                if (row->getString(column) == purchase.storeId)
                    return row->id();
    return 0;
}
