#pragma once

#include "engine/value/ValueMap.h"

// What an answer of the server changes in the game's data: "ins" lists instructions for player rows, game tables and
// definitions; "rowSets" names row sets of which the answer brings all rows, so that any other row goes,
// unless a "keep" says that another answer decides about it.
namespace DataInstructions {

// Throws at the first malformed instruction; what was changed by then stays.
void apply(const engine::ValueMap &answer);

} // namespace DataInstructions
