/*
 * Dispatches the same offers under two keys, so that queue and carousel show the same two shop
 * categories, listed with BeforePowerUps ahead of PowerUps.
 */
#include "dev/OffersBoard.h"

#include "engine/object/Register.h"
#include "engine/object/SceneObject.h"
#include "shop/items/Shelves.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

REGISTER(OffersBoard, Component) {}

void OffersBoard::started() {
    const ValueList categories{ShopCategory::BeforePowerUps, ShopCategory::PowerUps};
    const ValueMap offers{{"_shop_categories", categories}, {"_row_id", "dev"}};
    object().component<TieInDispatcher>()->dispatch(ValueMap{{"queue", offers}, {"carousel", offers}});
}
