#pragma once

#include "postgame/payouts/PayoutHold.h"
#include "shop/sales/SalePackages.h"

namespace engine {
class Button;
}

// What every view does that sells a sale: it switches its button off, holds the server's answers back, and shows the
// payout or says why there is none. Whatever the outcome, the button works again. A component derives from this too:
//
//     void ChickletShopSale::tapBuy() { buy(this, _sale, _buttonBuy); }
class SaleBuyer : public SalePackages::IBuySalePackageDelegate {
public:
    void onSaleExpired() final { refuse("Source.SALE_HAS_EXPIRED"); }
    void onMaxBuys() final { refuse("Source.BUY_LIMIT"); }
    void onSuccess(const ServerRequest::Ref &request, const PublishingIAP::PurchaseEvent &args) final;
    void onFail() final { giveUp(); }
    void onCannotAffordMML(const std::shared_ptr<MarrowenML> &cost) final;

protected:
    // Does nothing while a purchase is under way.
    void buy(Delegate<SaleBuyer> self, const std::shared_ptr<SalePackages::Sale> &sale,
             const engine::Ref<engine::Button> &button);
    bool isBuying() const { return _pause.has_value(); }
    void giveUp(); // for a view that goes away: the purchase goes on, and what it brings is simply there
    virtual void onBought(const SalePackages::Sale &sale, MonoModal &payoutDialog) = 0;

    // What the cells of the shop tell the statistics.
    static void reportTap(const SalePackages::Sale &sale, const engine::Component &cell);
    static void reportPurchase(const SalePackages::Sale &sale, const engine::Component &cell);

private:
    void refuse(std::string_view key);

    PayoutHold finish();

    Delegate<SaleBuyer> _self;
    std::shared_ptr<SalePackages::Sale> _wanted;
    engine::Ref<engine::Button> _button;
    std::optional<PayoutHold> _pause;
};
