#pragma once

#include "shop/sales/SaleBuyer.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MLDisplay;

namespace engine {
class Text;
}

// One sale in the shop's list of them, "chicklet/chickletShopSale". Its data has "sale", a
// `std::shared_ptr<SalePackages::Sale>`, and "sort", its place from 0; receivers also get what `SaleDisplay` describes.
class ChickletShopSale : public MonoChicklet, public IDispatchInterceptor, public SaleBuyer {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void tapBuy();

private:
    struct StateNewSale : MonoState {}; // the payout in two rows
    struct StateOldSale : MonoState {}; // in one display, when it is too long for that

    void onFrame() override;
    void onBought(const SalePackages::Sale &sale, MonoModal &payoutDialog) override;
    void setUpTokens();

    engine::Ref<engine::Button> _buttonBuy;
    engine::Ref<MLDisplay> _payoutTop, _payoutBottom, _oldPayout;
    Object _bestValue;
    engine::Ref<engine::Text> _timeLeft;
    int _newSaleItemNumber = 8; // the most items of two rows

    std::shared_ptr<SalePackages::Sale> _sale;
    engine::Subscription _terms;
};
