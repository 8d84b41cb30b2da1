#pragma once

#include "ui/binding/IDispatchInterceptor.h"
#include "ui/lists/MonoChicklet.h"

namespace engine {
class Text;
}
class MLDisplay;
class TypeRow;

// One offer of `ModalQuickBuy`, for real money or the game's. Its data is a row of "shop_items". A purchase
// closes the dialog; after any other end it stays open.
class ChickletQuickBuyOption : public MonoChicklet, public IDispatchInterceptor {
    REGISTERED;

public:
    TieInDataSource process(TieInDataSource data) override;
    void tapBuy();

private:
    engine::Ref<MLDisplay> _amountML;
    engine::Ref<engine::Text> _amountIAP;

    std::shared_ptr<TypeRow> _type;
};
