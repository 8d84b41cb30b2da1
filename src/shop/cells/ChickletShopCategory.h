#pragma once

#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "shop/sales/SaleBuyer.h"
#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

class MonoTray;

// One row of `ModalShop`. For a row of "shop_categories" it is a shelf of `ChickletShopTile`s or, with the style
// "Large", a card that sells the category's first item; for a map with a "sale" it is the card of that sale. A card's
// receivers get "name", "description", "StateDisplayML" (the payout), and "cost" or "price", "fullPrice", "discount".
class ChickletShopCategory : public MonoChicklet, public IDispatchInterceptor, public SaleBuyer {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void tapBuy();
    void tapDetails();

private:
    struct StateSale;
    struct StateLarge;
    struct StateTile;
    // Of the machines on a card.
    struct StateML : MonoState {};
    struct StatePrice : MonoState {};
    struct StateDisplayImage : MonoState {};
    struct StateDisplayML : MonoState {};

    void onBought(const SalePackages::Sale &sale, MonoModal &payoutDialog) override;

    // The shelf.
    Object _titleTransform;
    Object _buttonDetails;
    Object _cdContainer;
    engine::Ref<MonoTray> _gridTile;
    // The card; both kinds may be drawn by the same objects.
    Object _card;
    engine::Ref<MonoStateMachine> _displayStateMachine;
    engine::Ref<MonoStateMachine> _costStateMachine;
    engine::Ref<MonoStateMachine> _saleDisplayStateMachine;
    engine::Ref<MonoStateMachine> _saleCostStateMachine;
    Object _descriptionObject;
    Object _saleDescriptionObject;
    Object _timeObject;
    engine::Ref<engine::Text> _timeLeft;
    engine::Ref<engine::Button> _buttonBuy;

    TieInDataSource _data;
};
