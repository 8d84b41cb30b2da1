/*
 * Fills a plain offer cell: data without a type destroys it, otherwise the base class draws the
 * payout and then the price.
 */
#include "shop/cells/ChickletShopTile.h"

#include "core/reporting/Logging.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "game/powerups/info/ModalPowerUpDetails.h"

using namespace engine;

REGISTER(ChickletShopTile, ChickletShopOffer) {
    field("_image", &ChickletShopTile::_image).required();
}

TieInDataSource ChickletShopTile::process(TieInDataSource data) {
    if (!data.type()) { // a sale in a `ShopDisplay`, which needs a cell of another kind
        object().destroy();
        return data;
    }
    // `tapBuy` passes this on as the context of purchases that aren't made with real money.
    if (object().componentAbove<ModalPowerUpDetails>())
        _location = "powerup_details";
    showPayout(data);
    Helpers::Log((_displayState->isIn<StateDisplaySprite>() ? "Sprite for: " : "No Sprite for: ") +
                 _type->getString("name"));
    // Comes after `showPayout`, which sets the `_type` it reads.
    showPrice(data, _image);
    return data;
}
