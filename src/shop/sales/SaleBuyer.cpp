#include "shop/sales/SaleBuyer.h"

#include "core/contexts/Game.h"
#include "core/reporting/BigData.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/ui/Button.h"
#include "platform/analytics/AnalyticsWrapper.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

static void report(std::string_view event, const SalePackages::Sale &sale, const Component &cell) {
    Helpers::BigDataLog(BigData::Log_type::Metrics, event, "",
                        {{"sale_id", sale.id()}, {"objectName", cell.object().name()}});
}

void SaleBuyer::buy(Delegate<SaleBuyer> self, const std::shared_ptr<SalePackages::Sale> &sale,
                    const Ref<Button> &button) {
    const auto packages = Game::Context<SalePackages>();
    if (isBuying() || !sale || !packages)
        return;
    _self = self;
    _wanted = sale;
    _button = button;
    _button->setInteractable(false);
    _pause.emplace();
    packages->buy(sale->id(), self);
}

void SaleBuyer::onSuccess(const ServerRequest::Ref &, const PublishingIAP::PurchaseEvent &) {
    onBought(*_wanted, *finish().present(_wanted->payout(), true));
}

void SaleBuyer::onCannotAffordMML(const std::shared_ptr<MarrowenML> &cost) {
    giveUp();
    ResolveML(
        cost, [self = _self, sale = _wanted, button = _button] { self.tell(&SaleBuyer::buy, self, sale, button); },
        nullptr);
}

void SaleBuyer::refuse(std::string_view key) {
    giveUp();
    ModalMessage::Make(LocalizationLoader::GetLocalized(key));
}

void SaleBuyer::giveUp() {
    if (isBuying())
        finish().release();
}

PayoutHold SaleBuyer::finish() {
    if (_button)
        _button->setInteractable(true);
    return std::exchange(_pause, std::nullopt).value();
}

void SaleBuyer::reportTap(const SalePackages::Sale &sale, const Component &cell) {
    AnalyticsWrapper::StoreItemClick(AnalyticsWrapper::StoreType::Premium, std::to_string(sale.id()));
    report("sales_clicked_manual", sale, cell);
}

void SaleBuyer::reportPurchase(const SalePackages::Sale &sale, const Component &cell) {
    AnalyticsWrapper::ItemAcquired(AnalyticsWrapper::AcquisitionType::Premium, "shop", 1,
                                   std::to_string(sale.costId()));
    report("sales_bought_manual", sale, cell);
}
