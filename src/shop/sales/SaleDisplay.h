#pragma once

#include "shop/sales/SalePackages.h"

class MLDisplay;
class TieInDataSource;

namespace engine {
class Text;
}

// How the views of a sale show it.
namespace SaleDisplay {

// Sets the theme's "name", "description", "picture", "burst" and "frame"; "hasEnd" and "isIAP". A sale for real money
// has "price", "discount" (the price that is crossed out) and "percent"; any other has "cost".
void describe(const SalePackages::Sale &sale, TieInDataSource &data);
// The first three items of the payout, and the rest.
void showInTwoRows(const SalePackages::Sale &sale, MLDisplay &top, MLDisplay &bottom);
void showTimeLeft(const SalePackages::Sale &sale, engine::Text &label);

} // namespace SaleDisplay
