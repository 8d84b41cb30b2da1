#include "shop/sales/SalePackages.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(SalePackages, Component) {}

bool SalePackages::hasRecoverablePackage() {
    const auto products = Game::Me()->getRowSet("iaps");
    return products && std::ranges::any_of(products->rows(), [](const auto &product) {
               return product->getInt("uses") < product->getInt("buys") && product->getInt("sale_package") == 1;
           });
}
