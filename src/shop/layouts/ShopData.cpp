/*
 * Builds the offers of a plan in two steps: first the sales whose theme or id is listed, in the
 * order of `salePackagesSorted`, then one offer for each collected id. Where the sales context or
 * the table is missing, its lookup is left out and the rest still comes.
 */
#include "shop/layouts/ShopData.h"

#include "core/contexts/Game.h"
#include "core/values/Conversion.h"
#include "data/tables/TypeSelect.h"
#include "shop/items/ShopItem.h"

using namespace engine;

std::vector<std::shared_ptr<ShopItem>> Helpers::ParseShopData(const ValueMap &data) {
    const auto listed = [&](std::string_view key) { return ConvertToIntList(data[key].list()); };
    std::vector<std::shared_ptr<ShopItem>> offers;

    const std::vector<int> themes = listed("_sale_themes"), saleIds = listed("_sale_ids");
    if (const auto sales = Game::Context<SalePackages>())
        for (const auto &sale : sales->salePackagesSorted())
            if (std::ranges::count(themes, sale->theme()) > 0 || std::ranges::count(saleIds, sale->id()) > 0)
                offers.push_back(std::make_shared<ShopItem>(sale));

    // Ids listed by the plan are taken as they stand; the test for `active` applies to rows found
    // by category.
    std::vector<int> ids = listed("_shop_items");
    if (const auto items = TypeSelect::Select("shop_items"))
        for (const int category : listed("_shop_categories"))
            for (const auto &row : items->where("active", "=", 1)->where("category", "=", category))
                ids.push_back(row->id());
    for (const int id : ids)
        offers.push_back(std::make_shared<ShopItem>(id));
    return offers;
}
