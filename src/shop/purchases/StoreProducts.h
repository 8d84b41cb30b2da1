#pragma once

#include "engine/services/Store.h"

// The rows of the table "iaps" as the store of this phone knows them.
namespace StoreProducts {

// The active rows. An id of a store belongs to the first row that names it; a row that is left with none is no product.
std::vector<engine::Store::Product> Wanted();
// The row of what the store has delivered, active or not; 0 when there is none.
int TypeIdOf(const engine::Store::Product &purchase);

} // namespace StoreProducts
