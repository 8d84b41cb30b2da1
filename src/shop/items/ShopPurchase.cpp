/*
 * Carries one purchase from its start to the payout, by one of three ways to pay: the store, an
 * advertisement or the game's own money. Begin picks the way. A success from any of them arrives
 * in handOver and other outcomes in fail or end, so the order hears the result through end. An
 * advertisement's item is also noted in the preferences, so that ClaimOwedItem can ask for it
 * later if the game stopped in between.
 */
#include "shop/items/ShopPurchase.h"

#include "contract/ShownPrice.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/rows/DeviceFile.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeRow.h"
#include "engine/device/Preferences.h"
#include "platform/ads/AdPlacement.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "postgame/payouts/PayoutHold.h"
#include "server/commands/PriceCheck.h"
#include "server/commands/catalogue/ShopCommands.h"
#include "shop/purchases/ExplainedPurchase.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;
using ShopPurchase::End;

namespace {

// The preference that names an item from the start of its advertisement until it was handed over.
std::string owedItem() {
    return "shopItemOwed" + DeviceFile::serverMark();
}

// Kept by the store, the advertisement or the command that it waits for.
class Purchase : public ExplainedPurchase, public std::enable_shared_from_this<Purchase> {
public:
    Purchase(Component &buyer, ShopPurchase::Order order) : _buyer(&buyer), _order(std::move(order)) {}

    void payInStore() {
        holdAnswers();
        PublishingIAP::Purchase(_order.item->getInt("cost"), shared_from_this(),
                                ValueMap{{ShownPrice::payout, PriceCheck::inWords(*payout())}});
    }

    void payWithView() {
        if (!AdPlayer::IsAvailable(AdPlacementId::Shop))
            return fail(End::Unpaid, "Source.SHOP_NO_VIDEO");
        // Saved before the view starts: if the game is killed between the view and the server's
        // answer, the note is what remains for ClaimOwedItem.
        Preferences::set(owedItem(), _order.item->id());
        Preferences::save();
        const auto placement = AdPlayer::GetPlacement(AdPlacementId::Shop);
        placement->play([self = shared_from_this(), placement](AdPlayer::ViewResult result) {
            if (result == AdPlayer::ViewResult::Watched)
                self->send();
            else
                self->fail(End::Unpaid, result == AdPlayer::ViewResult::Skipped ? "Source.SHOP_VIDEO_SKIPPED"
                                                                                : placement->reasonOfFailure());
        });
    }

    void payWithGameMoney() {
        const MarrowenML::Node cost = _order.item->getMML("cost");
        if (PriceCheck::canPay(cost)) {
            // Held before the request goes out, so that the answer can't come first.
            holdAnswers();
            return send(PriceCheck::shown(cost, payout()));
        }
        // This purchase is over before ResolveML takes up the missing cost; a retry is left to the
        // order, and dropped if the buyer is gone by then.
        end(End::Unpaid);
        const auto retry = [self = shared_from_this()] {
            if (self->_buyer && self->_order.retry)
                self->_order.retry();
        };
        ResolveML(cost, retry, nullptr);
    }

    void onServerSuccess(const ServerRequest::Ref &request, const PublishingIAP::PurchaseEvent &) override {
        handOver(*request);
    }

private:
    void onNotBought() override { end(End::Unpaid); }

    MarrowenML::Node payout() const { return _order.item->getMML("payout"); }

    void holdAnswers() {
        if (_order.holdsAnswers)
            _pause.emplace();
    }

    void send(ServerData shown = {}) {
        ServerBase::ShopBuy(
            _order.item->id(), [self = shared_from_this()](const auto &request) { self->afterMLBuy(*request); }, false,
            nullptr, std::move(shown));
    }

    void afterMLBuy(const ServerRequest &request) {
        request.succeeded() ? handOver(request)
                            : fail(End::Refused, PriceCheck::refusalKey(request, "Source.SHOP_REFUSED"));
    }

    void handOver(const ServerRequest &answer) {
        // The note may name another item whose view is still owed; that one must stay.
        if (Preferences::integer(owedItem()) == _order.item->id())
            Preferences::remove(owedItem());
        AnalyticsWrapper::ItemAcquired(AnalyticsWrapper::AcquisitionType::Premium, _order.context, 1,
                                       std::to_string(_order.item->id()));
        SoundPlayer::PlaySound("Generic/storePurchase");
        const auto dialog = ModalItemReceived::Make(PayoutHold::Granted(answer, payout()), true);
        // Takes the hold out of _pause and ties it to the dialog. Left there, it would be released
        // by end, without waiting for the dialog.
        if (const auto pause = std::exchange(_pause, std::nullopt))
            pause->until(*dialog);
        end(End::Bought);
    }

    void fail(End how, std::string_view messageKey) {
        end(how);
        ModalMessage::Make(LocalizationLoader::GetLocalized(messageKey));
    }

    void end(End how) {
        // A hold that is still in _pause is released before the order is told. A buyer that is
        // gone isn't called back.
        if (_pause)
            _pause->release();
        if (_buyer && _order.ended)
            _order.ended(how);
    }

    Ref<Component> _buyer;
    ShopPurchase::Order _order;
    std::optional<PayoutHold> _pause;
};

} // namespace

void ShopPurchase::Begin(Component &buyer, Order order) {
    // Read before the order is moved from, after which its item may no longer be there to ask.
    const std::string pricing = order.item->getString("pricing");
    // Shared from the start, as the ways to pay hand out shared_from_this; once Begin returns,
    // those callbacks are what keeps the purchase alive.
    const auto purchase = std::make_shared<Purchase>(buyer, std::move(order));
    if (pricing == "IAP")
        purchase->payInStore();
    else if (pricing == "AdView")
        purchase->payWithView();
    else
        purchase->payWithGameMoney();
}

// Only the server knows whether the view was counted and is still unspent, and it refuses otherwise.
void ShopPurchase::ClaimOwedItem() {
    // Does nothing without a note. The callback removes the note without looking at the answer, so
    // a refused claim isn't repeated.
    if (Preferences::has(owedItem()))
        ServerBase::ShopBuy(Preferences::integer(owedItem()), [](const auto &) { Preferences::remove(owedItem()); });
}
