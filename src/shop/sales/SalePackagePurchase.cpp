/*
 * Carries out one purchase and turns its result into a call on the delegate. Real money goes
 * through `PublishingIAP`, the game's own through a server command after a check of what the
 * player has. Both send along the payout as the player saw it. Each hands out `shared_from_this`,
 * so a shared pointer must own the purchase before it starts.
 */
#include "shop/sales/SalePackagePurchase.h"

#include "contract/ShownPrice.h"
#include "core/reporting/BigData.h"
#include "core/reporting/ErrorReporting.h"
#include "data/markup/MarrowenMLNode.h"
#include "server/commands/PriceCheck.h"
#include "server/commands/catalogue/ShopCommands.h"

using namespace engine;
using Purchase = SalePackages::SalePackagePurchase;

void Purchase::buyWithIAP(const ValueMap &purchaseData, ServerData processData) {
    // A copy, so that the keys added here don't turn up in the caller's map.
    ValueMap data = purchaseData.deepCopy();
    data.set("salePackageId", _sale->id());
    data.set(ShownPrice::payout, PriceCheck::inWords(*_sale->payout()));
    PublishingIAP::Purchase(_sale->costId(), shared_from_this(), data, std::move(processData));
}

void Purchase::buyWithML() {
    const MarrowenML::ML cost = _sale->cost();
    // Checked before anything is sent: a player who can't pay is told without a request.
    if (!PriceCheck::canPay(cost))
        return _delegate.tell(&IBuySalePackageDelegate::onCannotAffordMML, cost);
    const auto answered = [self = shared_from_this()](const ServerRequest::Ref &request) {
        // There is no store event on this path, so the delegate gets an empty one and can't rely
        // on its contents.
        if (request->succeeded())
            self->_delegate.tell(&IBuySalePackageDelegate::onSuccess, request, std::nullopt);
        else if (PriceCheck::hasChanged(*request))
            self->explain(PriceCheck::refusalKey(*request));
        else
            self->onTransactionFailed({});
    };
    ServerBase::SalePackageBuy(_sale->id(), answered, PriceCheck::shown(cost, _sale->payout()));
}

// The server may have refused what is no longer on sale like this.
void Purchase::onNotBought() {
    // The delegate doesn't wait for the new terms; they reach the views later, through
    // `onNewDefinition`.
    _sale->renew();
    _delegate.tell(&IBuySalePackageDelegate::onFail);
}

void Purchase::onServerSuccess(const ServerRequest::Ref &request, const PublishingIAP::PurchaseEvent &args) {
    Helpers::BigDataLog(BigData::Log_type::QA, "purchasing", "5");
    _delegate.tell(&IBuySalePackageDelegate::onSuccess, request, args);
}

void Purchase::onServerFailed(const ServerRequest::Ref &request) {
    ExplainedPurchase::onServerFailed(request);
    ErrorReporting::ErrorOccured("SalePackage onServerFailed", LogLevel::Error,
                                 int(request->parsed()["code"].integer()), {}, request->parsed().map());
}
