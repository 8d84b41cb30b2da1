#pragma once

#include "engine/draw/Colour.h"
#include "shop/sales/SaleBuyer.h"
#include "ui/modals/MonoModal.h"

class MLDisplay;

namespace engine {
class Image;
class Text;
} // namespace engine

// The pop-up with the sales that are available when it opens. It shows one at a time and turns to the next by itself,
// until the player has tapped Buy. What comes by itself can't be bought in its first moment: a tap then was meant for
// what lay there before. Its receivers get what `SaleDisplay` describes, and "nameSale", "discountPercent" and
// "hasOthers".
class ModalSaleMainQueue : public MonoModal, public SaleBuyer {
    REGISTERED;

public:
    // Without a sale it closes in the next frame.
    static engine::Ref<ModalSaleMainQueue> Make();
    static engine::Ref<ModalSaleMainQueue> MakeIfAny(); // null without a sale

    void tapNext() { turn(1); }
    void tapPrev() { turn(-1); }
    void tapBuy();

private:
    struct StateNormal : MonoState {};
    struct StateChristmas : MonoState {};

    void onMake() override;
    void onFrame() override;
    void onBought(const SalePackages::Sale &sale, MonoModal &payoutDialog) override;

    void dropGone();
    void turn(int step);
    void show();
    void setTheme();
    void populate();
    void showPayout();
    void showTimeLeft();
    void resetTimeToRotate();
    void holdBuyBack();
    bool isChristmas() const { return _sale->theme() == SalePackages::Sale::Christmas; }
    int position() const; // from 0

    engine::Ref<engine::Text> _navigationText, _discountPercent, _discountPrice, _priceDisplay, _timeLeft,
        _timeLeftChristmas, _titleText, _guaranteedText;
    engine::Ref<MLDisplay> _payout, _payoutLong, _payoutChristmasTop, _payoutChristmasBottom;
    engine::Ref<engine::Button> _buttonBuy;
    engine::Ref<engine::Image> _guaranteedArea, _leftDiscountArea, _rightDiscountArea;
    engine::Colour _defaultColor; // of the price that is crossed out

    std::shared_ptr<SalePackages::Sale> _sale;
    SalePackages::Sales _sales;
    double _targettime = 0; // when it turns next
    bool _isChosen = false;
};
