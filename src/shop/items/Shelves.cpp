/*
 * Picks a category's items from the type tables and gives cells the price data of those sold for
 * real money.
 */
#include "shop/items/Shelves.h"

#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeSelect.h"
#include "shop/purchases/PublishingIAP.h"
#include "ui/binding/TieInDataSource.h"

std::vector<std::shared_ptr<TypeRow>> Shelves::ItemsOf(int category) {
    const auto items = TypeSelect::Select("shop_items");
    if (!items)
        return {};
    auto rows = items->where("category_id", "=", category)->where("active", "=", 1)->rows();
    // The requirement is an expression to be evaluated, not a column to compare, so it is tested
    // row by row after the query.
    std::erase_if(rows, [](const auto &item) { return !item->getMML("req_ml")->canAfford(); });
    return rows;
}

std::shared_ptr<TypeRow> Shelves::ProductOf(const TypeRow &item) {
    // With this pricing "cost" holds the id of a row in "iaps", not an amount.
    return item.getString("pricing") == "IAP" ? TypeSelect::Select("iaps", item.getInt("cost")) : nullptr;
}

void Shelves::ShowPrices(TieInDataSource &data, const TypeRow &product, const char *discountKey) {
    data.set("price", PublishingIAP::FormattedPrice(product.id(), PublishingIAP::PriceType::Charged));
    data.set("fullPrice", PublishingIAP::LocalizedValue(product.id(), product.getFloat("value_usd")));
    data.set(discountKey, Helpers::Percent(PublishingIAP::DiscountPercent(product.id())));
}
