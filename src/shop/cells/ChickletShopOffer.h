#pragma once

#include "engine/draw/Image.h"
#include "engine/ui/Button.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"
#include "ui/rewards/MLDisplay.h"

// What `ChickletShopItem` and `ChickletShopTile` share: a cell that shows one row of "shop_items" and sells it. Its own
// state is the way to pay; that of `_displayState` is how the payout is drawn. Beside the row's columns receivers get
//
//     amount                      "x1,500", with an own picture
//     price, fullPrice, percent   of an item that costs real money
//
// The cell of an advertisement destroys itself when there is none to watch.
class ChickletShopOffer : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    virtual void tapBuy();

protected:
    struct StatePrice : MonoState {};
    struct StateML : MonoState {};
    struct StatePreAdView;
    struct StateAdView;

    struct StateDisplayML : MonoState {};     // several amounts
    struct StateDisplayMLOne : MonoState {};  // one
    struct StateDisplaySprite : MonoState {}; // the item's own picture

    // Takes the data's row as `_type`. `bonus` is the part of the amount that is shown apart.
    void showPayout(TieInDataSource &data, int bonus = 0);
    // In the `MLDisplay` below that state's object. A receiver would also fill those of the hidden states.
    template <class Display> void showAmounts(const MarrowenML::ML &payout) {
        _displayState->toState<Display>();
        _displayState->stateObject()->componentBelow<MLDisplay>()->show(payout, true);
    }
    // The last step of a fill: the cell may be gone afterwards.
    void showPrice(TieInDataSource &data, const engine::Ref<engine::Image> &adIcon);

    std::shared_ptr<TypeRow> _type;
    engine::Ref<MonoStateMachine> _displayState;
    Object _valueTransform;         // the price without its discount; a tile may lack it
    std::string _location = "shop"; // for the analytics

private:
    engine::Ref<MLDisplay> _costDisplay;
    engine::Ref<engine::Button> _buyButton;
};
