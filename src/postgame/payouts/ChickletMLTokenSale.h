#pragma once

#include "engine/text/Text.h"
#include "postgame/payouts/ChickletMLToken.h"

// An item of a sale's offer.
class ChickletMLTokenSale : public ChickletMLToken {
    REGISTERED;

public:
    engine::Ref<engine::Text> amountLabel;
};
