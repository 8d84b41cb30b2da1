#pragma once

#include "engine/value/ValueMap.h"

class MarrowenML;

// The tokens that are an amount of something, such as 40 coins.
namespace Helpers {

bool IsCurrency(MarrowenML &token, int currency);
// Whether rewards are handed out in parts of it: gems, coins and tournament points are.
bool IsDivisible(MarrowenML &token);
// The data of a token that grants so much: `AmountToken("power_ups", PowerupId::Undo, 2)`.
engine::ValueMap AmountToken(std::string_view rowSet, int rowKey, int amount);

} // namespace Helpers
