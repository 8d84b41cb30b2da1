#include "postgame/payouts/ChickletMLTokenSale.h"

#include "engine/object/Register.h"

REGISTER(ChickletMLTokenSale, ChickletMLToken) {
    field("amountLabel", &ChickletMLTokenSale::amountLabel);
}
