#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class ChickletMLToken;
class MarrowenML;
class MonoTray;
class SharedCard;

namespace engine {
class Button;
}

// One pocket in the refill dialog: its card, grey while the pocket is empty, and a button with the price that slides
// out from behind it. It follows the player's stock. Its data: "pocket" (the rank), "buyable", and "buyCallback".
class ChickletPocketCardSlot : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    using BuyCallback = std::function<void(int rank)>;

    // Adds a cell for each of the eight pockets, the lowest rank first.
    static std::vector<engine::Ref<ChickletPocketCardSlot>> FillTray(MonoTray &tray, const BuyCallback &buy);

    TieInDataSource process(TieInDataSource d) override;
    void tapBuy();

    void setBuyable(bool buyable); // whether it has a button, and waits for a card to fly in
    void setGreyedOut(bool greyedOut);
    void showPrice(); // as it is now
    void animateButton(float delay);
    // A card is on its way: this one stays grey until `setGreyedOut`, whatever the stock says.
    void setAnimating(bool animating) { _animating = animating; }

    int pocketNum() const { return _pocketNum; }
    const std::shared_ptr<MarrowenML> &price() const { return _price; }
    const Object &pocketHolder() const { return _pocketHolder; }
    bool buyable() const { return _buyable; } // the pocket is still empty

    bool animatable = false; // it waits for a card to fly in

private:
    void rowUpdated();

    Object _pocketHolder;
    engine::Ref<ChickletMLToken> _token;
    engine::Ref<engine::Button> _buyButton;
    Object _buyTransform;

    int _pocketNum = 0;
    std::shared_ptr<MarrowenML> _price;
    engine::Ref<SharedCard> _sharedCard;
    bool _buyable = false;
    bool _animating = false;
    BuyCallback _buyCallback;
    engine::Subscription _pocketRow;
};
