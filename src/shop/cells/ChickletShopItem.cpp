/*
 * Fills an offer of the tabbed shop in one of two ways. Data marked "refer" shows a reward and
 * enters `StateRefer`, which removes the bonus, the tag and the marks of a sale; other data gets
 * these from its row, with payout and price drawn by the base class. The state then decides what
 * `tapBuy` does: open the referral dialog, or leave the purchase to the base class.
 */
#include "shop/cells/ChickletShopItem.h"

#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/tables/TypeRow.h"
#include "engine/object/Register.h"
#include "social/referrals/ModalReferrals.h"
#include "ui/modals/ModalStack.h"

using namespace engine;

struct ChickletShopItem::StateRefer : ParentState<ChickletShopItem> {
    void enter(const ValueMap &) override {
        _m->showBonus(0);
        _m->showTag("");
        _m->_saleBurst->setActive(false);
        _m->_valueTransform->setActive(false);
    }
};

REGISTER(ChickletShopItem, ChickletShopOffer) {
    field("_adImage", &ChickletShopItem::_adImage).required();
    field("_backgroundImage", &ChickletShopItem::_backgroundImage).required();
    field("_bestValueSprite", &ChickletShopItem::_bestValueSprite).required();
    field("_tagText", &ChickletShopItem::_tagText).required();
    field("_bonusAmountText", &ChickletShopItem::_bonusAmountText).required();
    field("_saleBurst", &ChickletShopItem::_saleBurst).required();
    state<StateRefer>("StateRefer");
}

TieInDataSource ChickletShopItem::process(TieInDataSource data) {
    if (data.hasColumn("refer") && data.getBool("refer")) {
        showAmounts<StateDisplayML>(data.getMML("payout"));
        toState<StateRefer>();
        return data;
    }
    const int bonus = data.type()->getInt("bonus");
    // Has to come first, as it sets `_type`, which the lines below read.
    showPayout(data, bonus);
    showBonus(bonus);
    showTag(_type->getString("tag"));
    // `showPrice` still hides `_valueTransform` afterwards if the item has no store product.
    for (const Object &ofSale : {_saleBurst, _valueTransform})
        ofSale->setActive(_type->getInt("sale_burst") == 1);
    // Overrules the display that `showPayout` chose: an item with this pricing uses the picture
    // state even if its row names no sprite.
    if (_type->getString("pricing") == "IAP")
        _displayState->toState<StateDisplaySprite>();
    showPrice(data, _adImage);
    return data;
}

void ChickletShopItem::showBonus(int bonus) {
    _bonusAmountText->object().setActive(bonus != 0);
    if (bonus != 0)
        _bonusAmountText->setKey("Source.SHOP_BONUS", {Helpers::Grouped(bonus)});
}

void ChickletShopItem::showTag(std::string_view tag) {
    static const std::map<std::string_view, std::string_view> keys{{"Hot", "Source.SHOP_TAG_HOT"},
                                                                   {"Pop", "Source.SHOP_TAG_POPULAR"},
                                                                   {"Best", "Source.SHOP_TAG_BEST"},
                                                                   {"Free", "Source.SHOP_TAG_FREE"}};
    const auto known = keys.find(tag);
    // A tag that isn't in the map hides the whole badge, not just its text.
    _tagText->object().parent()->setActive(known != keys.end());
    if (known != keys.end())
        _tagText->setKey(std::string(known->second));
    if (tag == "Best")
        _backgroundImage->setSprite(_bestValueSprite);
}

void ChickletShopItem::tapBuy() {
    // The referral branch of `process` leaves `_type` unset, and the base class reads it, so such
    // a cell must not get there.
    if (!isIn<StateRefer>())
        return ChickletShopOffer::tapBuy();
    ModalStack::Show(ModalReferrals::Make());
}
