#pragma once

#include "shop/sales/SalePackages.h"

class MonoModal;

namespace engine {
class Button;
}

// What every view does that sells a sale: it switches its button off, and the payout or a message follows, also when
// the view has gone meanwhile. Whatever the outcome, the button works again. A component derives from this too:
//
//     void ChickletShopSale::tapBuy() { buy(this, _sale, _buttonBuy); }
class SaleBuyer {
public:
    virtual ~SaleBuyer() = default;

protected:
    // Does nothing while a purchase is under way.
    void buy(Delegate<SaleBuyer> self, const std::shared_ptr<SalePackages::Sale> &sale,
             const engine::Ref<engine::Button> &button);
    bool isBuying() const { return _isBuying; }
    virtual void onBought(const SalePackages::Sale &sale, MonoModal &payoutDialog) = 0;

    // For the cells of the shop, each frame: a sale that is over goes, but not while it is being paid.
    void leaveWhenOver(engine::Component &cell, const SalePackages::Sale &sale) const;
    // For the statistics.
    static void reportTap(const SalePackages::Sale &sale, const engine::Component &cell);
    static void reportPurchase(const SalePackages::Sale &sale, const engine::Component &cell);

private:
    class Purchase;

    void endBuying();

    bool _isBuying = false;
    engine::Ref<engine::Button> _button;
};
