#include "shop/sales/SaleBuyer.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/markup/ResolveML.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/ui/Button.h"
#include "postgame/payouts/ModalItemReceived.h"
#include "ui/dialogs/ModalMessage.h"

using namespace engine;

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
