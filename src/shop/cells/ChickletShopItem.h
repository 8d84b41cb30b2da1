#pragma once

#include "engine/text/Text.h"
#include "shop/cells/ChickletShopOffer.h"

// An offer in the grids of `ModalShopTabbed`, with its tag, its bonus and its discount. With "refer" in its data it
// shows the "payout" for bringing friends instead, and leads there.
class ChickletShopItem : public ChickletShopOffer {
    REGISTERED;

public:
    ChickletShopItem() { _location = "newShop"; }

    TieInDataSource process(TieInDataSource data) override;
    void tapBuy() override;

private:
    struct StateRefer;

    void showBonus(int bonus);
    void showTag(std::string_view tag);

    engine::Ref<engine::Image> _adImage;
    engine::Ref<engine::Image> _backgroundImage;
    engine::Ref<engine::Sprite> _bestValueSprite;
    engine::Ref<engine::Text> _tagText; // its parent is the badge
    engine::Ref<engine::Text> _bonusAmountText;
    Object _saleBurst;
};
