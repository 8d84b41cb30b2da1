#pragma once

#include "engine/value/ValueMap.h"

class ShopItem;

namespace Helpers {

// The offers that a layout plan asks for (see `ShopDisplay`): the sales, the listed items, and then those of
// the categories. They aren't ordered by priority yet, and may be unavailable.
std::vector<std::shared_ptr<ShopItem>> ParseShopData(const engine::ValueMap &data);

} // namespace Helpers
