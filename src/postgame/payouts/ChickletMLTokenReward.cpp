#include "postgame/payouts/ChickletMLTokenReward.h"

#include "data/markup/Expressions.h"
#include "data/markup/tokens/MarrowenMLLeaf.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletMLTokenReward, ChickletMLToken) {}

TieInDataSource ChickletMLTokenReward::process(TieInDataSource d) {
    if (const auto first = Helpers::FirstToken(MarrowenML::Make(d.getString("payout")))) {
        d.set("sprite", first->typeValue("sprite"));
        d.set("amount", "x" + convert::toText(first->target()));
    }
    return d;
}
