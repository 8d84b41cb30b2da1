/*
 * Takes a purchase from the view's button to its outcome. `buy` locks the button and hands a
 * `Purchase` to `SalePackages`, which answers through one of the delegate's methods; each of them
 * leads to `endBuying`, at once or after `ResolveML`. The `Purchase` has its own hold on the sale
 * and reaches the view through a `Delegate`, so dialogs don't depend on the view.
 */
#include "shop/sales/SaleBuyer.h"

#include "core/contexts/Game.h"
#include "core/reporting/BigData.h"
#include "core/values/Formatting.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/ui/Button.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "postgame/payouts/PayoutHold.h"
#include "ui/dialogs/ModalMessage.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

static void report(std::string_view event, const SalePackages::Sale &sale, const Component &cell) {
    Helpers::BigDataLog(BigData::Log_type::Metrics, event, "",
                        {{"sale_id", sale.id()}, {"objectName", cell.object().name()}});
}

// Kept by the store or the command that it waits for. Like any purchase it holds the server's answers back.
class SaleBuyer::Purchase : public SalePackages::IBuySalePackageDelegate {
public:
    Purchase(Delegate<SaleBuyer> view, std::shared_ptr<SalePackages::Sale> sale, Ref<Button> button)
        : _view(std::move(view)), _sale(std::move(sale)), _button(std::move(button)) {}

    void onSaleExpired() override { refuse(LocalizationLoader::GetLocalized("Source.SALE_HAS_EXPIRED")); }
    void onMaxBuys() override {
        // This answer covers both a limit that is reached and a cooldown. With 3600 seconds left
        // to cool but 600 until the end, the sale won't come back, and the player reads of the
        // limit.
        if (_sale->comesBack())
            refuse(LocalizationLoader::GetLocalized("Source.SALE_COOLS_DOWN",
                                                    {Helpers::TimeToHuman(_sale->coolDownLeft(), 2, false)}));
        else
            refuse(LocalizationLoader::GetLocalized("Source.BUY_LIMIT"));
    }
    void onSuccess(const ServerRequest::Ref &request, const PublishingIAP::PurchaseEvent &) override {
        const Ref<MonoModal> payoutDialog = _hold.present(PayoutHold::Granted(*request, _sale->payout()), true);
        // Buying ends before `onBought` runs, so the view is no longer locked when it reacts.
        _view.tell(&SaleBuyer::endBuying);
        _view.tell(&SaleBuyer::onBought, *_sale, std::ref(*payoutDialog));
    }
    // Unlike `refuse` it adds no message, as the reason has been shown already.
    void onFail() override { giveUp(); }
    // To the view the purchase goes on meanwhile, so that the sale stays for which the player pays.
    void onCannotAffordMML(const std::shared_ptr<MarrowenML> &cost) override {
        _hold.release();
        // Both ways out of `ResolveML` copy what they need, so neither relies on this object still
        // being there.
        const auto end = [view = _view] { view.tell(&SaleBuyer::endBuying); };
        const auto retry = [end, view = _view, sale = _sale, button = _button] {
            // `buy` returns early while a purchase is under way, so the first must end before the
            // retry.
            end();
            view.tell(&SaleBuyer::buy, view, sale, button);
        };
        ResolveML(cost, retry, end);
    }

private:
    void refuse(std::string_view reason) {
        giveUp();
        ModalMessage::Make(reason);
    }
    void giveUp() {
        _hold.release();
        _view.tell(&SaleBuyer::endBuying);
    }

    Delegate<SaleBuyer> _view;
    std::shared_ptr<SalePackages::Sale> _sale;
    Ref<Button> _button;
    PayoutHold _hold;
};

void SaleBuyer::buy(Delegate<SaleBuyer> self, const std::shared_ptr<SalePackages::Sale> &sale,
                    const Ref<Button> &button) {
    const auto packages = Game::Context<SalePackages>();
    if (isBuying() || !sale || !packages)
        return;
    // The flag and the button are set before the call, because `SalePackages::buy` can refuse
    // before it returns. Set afterwards, they would undo `endBuying` and leave the view locked.
    _isBuying = true;
    _button = button;
    _button->setInteractable(false);
    packages->buy(sale->id(), std::make_shared<Purchase>(std::move(self), sale, button));
}

void SaleBuyer::endBuying() {
    _isBuying = false;
    if (_button)
        _button->setInteractable(true);
}

void SaleBuyer::leaveWhenOver(Component &cell, const SalePackages::Sale &sale) const {
    if (isBuying() || !sale.isOver())
        return;
    const Ref<SceneObject> object = &cell.object();
    // A cell in a tray is taken out of it before it is destroyed; one without a tray is just
    // destroyed. Callers should treat the cell as gone afterwards.
    if (const auto tray = object->componentAbove<MonoTray>())
        tray->remove(object);
    object->destroy();
}

void SaleBuyer::reportTap(const SalePackages::Sale &sale, const Component &cell) {
    AnalyticsWrapper::StoreItemClick(AnalyticsWrapper::StoreType::Premium, std::to_string(sale.id()));
    report("sales_clicked_manual", sale, cell);
}

void SaleBuyer::reportPurchase(const SalePackages::Sale &sale, const Component &cell) {
    // Analytics gets the product's number here, which is 0 for a sale in the game's money, while
    // the log gets the sale's own id.
    AnalyticsWrapper::ItemAcquired(AnalyticsWrapper::AcquisitionType::Premium, "shop", 1,
                                   std::to_string(sale.costId()));
    report("sales_bought_manual", sale, cell);
}
