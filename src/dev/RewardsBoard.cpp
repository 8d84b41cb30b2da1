/*
 * Fills a few reward displays at the start, then shows a payout, message or popup per button. The
 * payouts are real purchases of shop items found by name: ShopBuy sends them, and a PayoutHold
 * spans the time between the request and what is shown for it. The popups need no server and get
 * fixed sample texts.
 */
#include "dev/RewardsBoard.h"

#include "core/time/ServerTime.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "platform/ads/ModalAdPlacement.h"
#include "postgame/payouts/PayoutHold.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "ui/dialogs/Asking.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/popups/SharedBlockingText.h"
#include "ui/popups/SharedNotAllowedPopup.h"
#include "ui/popups/SharedPopupText.h"
#include "ui/popups/SharedQuickPopUp.h"
#include "ui/popups/SharedTextPlaceable.h"
#include "ui/rewards/MLDisplayBase.h"
#include "ui/text/CountdownLabel.h"

using namespace engine;

namespace {

// The callers use the row without a test, so the name must be that of an item in shop_items.
std::shared_ptr<TypeRow> shopItem(std::string_view name) {
    return TypeSelect::Select("shop_items")->where("name", "=", name)->first();
}

// Serves both as the content of the refill display and as the requirement that tapTopUp has
// resolved.
MarrowenML::Node fiveRefills() {
    return MarrowenML::Make(R"([{"type": "cell", "rowSet": "currencies", "rowKey": "10", "column": "amount",
                                 "operator": ">=", "target": "5"}])");
}

} // namespace

REGISTER(RewardsBoard, Component) {
    field("_offer", &RewardsBoard::_offer).required();
    field("_gift", &RewardsBoard::_gift).required();
    field("_refill", &RewardsBoard::_refill).required();
    field("_timeLeft", &RewardsBoard::_timeLeft).required();
    method("tapPayout", &RewardsBoard::tapPayout);
    method("tapMessage", &RewardsBoard::tapMessage);
    method("tapVideo", &RewardsBoard::tapVideo);
    method("tapTopUp", &RewardsBoard::tapTopUp);
    method("tapValue", &RewardsBoard::tapValue);
    method("tapNews", &RewardsBoard::tapNews);
    method("tapNotAllowed", &RewardsBoard::tapNotAllowed);
    method("tapBlocking", &RewardsBoard::tapBlocking);
    method("tapHit", &RewardsBoard::tapHit);
}

void RewardsBoard::started() {
    _offer->fillDisplay(shopItem("Staff saddlebag")->getMML("payout"));
    // An empty list of tokens, to see the display with nothing in it.
    _gift->fillDisplay(MarrowenML::Make("[]"));
    _refill->fillDisplay(fiveRefills());
    // Two and a half hours from now, or 9000 seconds.
    _timeLeft->setEnd(ServerTime::NowAccurate() + 2.5 * 3600);
}

void RewardsBoard::tapPayout(const std::string &item) {
    const auto row = shopItem(item);
    const auto payout = row->getMML("payout");
    // The payout is read before buying, as the hold needs it along with the answer. The flag
    // beside it is true only for a payout of more than one token.
    ServerBase::ShopBuy(
        row->id(), PayoutHold::Answer(payout, payout->tokens().size() > 1, Asking::successOrMessage(*this, nullptr)));
}

void RewardsBoard::tapMessage() {
    const auto row = shopItem("Staff thanks");
    // Made before the request goes out, and copied into both callbacks. Success ties it to the
    // message, so it lasts until that is done; failure releases it at once, or it would be left
    // with nothing to end it.
    const PayoutHold hold;
    const auto thank = [hold, row](const auto &) {
        hold.until(*ModalMessage::Make("The town thanks you, partner!", row->getMML("payout"), true));
    };
    ServerBase::ShopBuy(row->id(), Asking::successOrMessage(*this, thank, [hold](const auto &) { hold.release(); }));
}

void RewardsBoard::tapVideo() {
    ModalAdPlacement::Make();
}

void RewardsBoard::tapTopUp() {
    const auto rejoice = [] { SharedPopupText::Make("Pockets full!"); };
    // The popup comes only if the requirement gets resolved; for the other outcome nothing is
    // passed.
    ResolveML(fiveRefills(), rejoice, nullptr);
}

void RewardsBoard::tapValue(const Place &place) {
    // The popup is made with the old value and then told to go from 0 to 250, so that the change
    // itself can be seen.
    SharedQuickPopUp::Make(place->transform().worldPosition(), 80, 1, 2, true, "0", "icons/coin")
        ->updateDisplayValue("0", "250");
}

void RewardsBoard::tapNews(bool good) {
    // One flag picks the text and also sets both switches at the end, so good and bad news differ
    // in more than words.
    SharedPopupText::Make(good ? "Double points!" : "Out of cards", nullptr, -1, good, good);
}

void RewardsBoard::tapNotAllowed(const Place &place) {
    SharedNotAllowedPopup::Make(place->transform().worldPosition(), 2);
}

void RewardsBoard::tapBlocking() {
    const auto panel = SharedBlockingText::Make("Take your shot!");
    panel->show();
    // The panel does not hide by itself here; the wait of two seconds belongs to the panel and not
    // to the board.
    after(2, panel.get(), [panel] { panel->hide(); });
}

void RewardsBoard::tapHit(const Place &place) {
    SharedTextPlaceable::Make("Bullseye!", place->transform().worldPosition(), 20);
}
