#pragma once

#include <memory>
#include <vector>

class TieInDataSource;
class TypeRow;

// The rows of "shop_categories" that the game knows by their number.
namespace ShopCategory {

inline constexpr int None = -1;
inline constexpr int Coins = 3;
inline constexpr int Gems = 4;
inline constexpr int ClubCash = 5;
inline constexpr int PowerUps = 6;
inline constexpr int BeforePowerUps = 9; // in the list its offers lead the shelf of the power-ups

} // namespace ShopCategory

// What the shop's screens and cells read from the table "shop_items".
namespace Shelves {

// The active rows with that "category_id" whose "req_ml" is met, in the table's order.
std::vector<std::shared_ptr<TypeRow>> ItemsOf(int category);
// The row of "iaps" of an item that costs real money; null for any other item, and when there is no such row.
std::shared_ptr<TypeRow> ProductOf(const TypeRow &item);
// Sets "price", "fullPrice" and, under the given key, the discount as "25%".
void ShowPrices(TieInDataSource &data, const TypeRow &product, const char *discountKey);

} // namespace Shelves
