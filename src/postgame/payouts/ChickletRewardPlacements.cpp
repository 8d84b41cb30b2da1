#include "postgame/payouts/ChickletRewardPlacements.h"

#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletRewardPlacements, MonoChicklet) {}

TieInDataSource ChickletRewardPlacements::process(TieInDataSource d) {
    const auto payout = MarrowenML::Make(d.getString("payout"));
    const auto tokens = payout->tokens();
    d.set("reward", tokens.empty() ? payout : tokens[0]);
    return d;
}
