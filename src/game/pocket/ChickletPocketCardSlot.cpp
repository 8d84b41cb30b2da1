#include "game/pocket/ChickletPocketCardSlot.h"

#include "data/markup/Expressions.h"
#include "data/rows/MarrowenRow.h"
#include "engine/motion/Motion.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/ui/Button.h"
#include "game/cards/NumSuit.h"
#include "game/pocket/Pockets.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/views/SharedCard.h"
#include "postgame/payouts/ChickletMLToken.h"
#include "ui/input/TapPause.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

namespace {

constexpr float behindCard = 85; // the height of the button while it is hidden
constexpr float slideTime = 0.25f;

} // namespace

REGISTER(ChickletPocketCardSlot, MonoChicklet) {
    field("_pocketHolder", &ChickletPocketCardSlot::_pocketHolder).required();
    field("_token", &ChickletPocketCardSlot::_token).required();
    field("_buyButton", &ChickletPocketCardSlot::_buyButton).required();
    field("_buyTransform", &ChickletPocketCardSlot::_buyTransform).required();
    method("tapBuy", &ChickletPocketCardSlot::tapBuy);
}

std::vector<Ref<ChickletPocketCardSlot>> ChickletPocketCardSlot::FillTray(MonoTray &tray, const BuyCallback &buy) {
    std::vector<Ref<ChickletPocketCardSlot>> slots;
    for (int rank = PowerupId::FirstPocketCard; rank <= PowerupId::LastPocketCard; ++rank) {
        const ValueMap data{{"pocket", rank}, {"buyable", Pockets::isEmpty(rank)}, {"buyCallback", Value::of(buy)}};
        slots.push_back(tray.addDefaultChicklet(data)->component<ChickletPocketCardSlot>());
    }
    return slots;
}

TieInDataSource ChickletPocketCardSlot::process(TieInDataSource d) {
    _pocketNum = d.getInt("pocket");
    _buyable = d.getBool("buyable");
    _buyCallback = d.get<BuyCallback>("buyCallback");
    _sharedCard = SharedCard::Make(Suit::Pocket, _pocketNum, true);
    _sharedCard->setContainer(_pocketHolder);
    setGreyedOut(_buyable);
    setBuyable(_buyable);
    showPrice();
    _pocketRow = PowerupCatalogue::stock(_pocketNum)->onUpdate.add(this, [this](const auto &) { rowUpdated(); });
    return d;
}

void ChickletPocketCardSlot::tapBuy() {
    if (_buyable && _buyCallback)
        _buyCallback(_pocketNum);
}

void ChickletPocketCardSlot::setBuyable(bool buyable) {
    animatable = buyable;
    _buyButton->object().setActive(buyable);
}

void ChickletPocketCardSlot::setGreyedOut(bool greyedOut) {
    _sharedCard->setGreyedOut(greyedOut);
}

void ChickletPocketCardSlot::showPrice() {
    _price = Pockets::priceOf({_pocketNum});
    _token->setToken(Helpers::FirstToken(_price));
}

void ChickletPocketCardSlot::animateButton(float delay) {
    _buyButton->setInteractable(true);
    moveAnchoredY(_buyTransform, 0, slideTime).delay(delay);
    TapPause::On(_buyButton->object(), delay + TapPause::costly); // it comes by itself
}

void ChickletPocketCardSlot::rowUpdated() {
    if (Pockets::isEmpty(_pocketNum))
        return;
    _buyable = false;
    _buyButton->setInteractable(false);
    if (_animating)
        return;
    animatable = false;
    setGreyedOut(false);
    motion::kill(_buyTransform); // it may still be waiting to slide out
    moveAnchoredY(_buyTransform, behindCard, slideTime);
}
