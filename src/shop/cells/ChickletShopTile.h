#pragma once

#include "shop/cells/ChickletShopOffer.h"

// The plain cell of an offer: on the shelves of `ModalShop`, and beside the player's power-ups.
class ChickletShopTile : public ChickletShopOffer {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;

private:
    engine::Ref<engine::Image> _image; // the icon of an advertisement
};
