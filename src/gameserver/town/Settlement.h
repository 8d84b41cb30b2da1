#pragma once

#include "engine/value/Value.h"

#include <optional>

namespace gameserver {

class Command;
struct Run;

// Nothing in town happens without a request. Before each one is answered, this does what has become due for its player:
// it ends the runs that are over, the earliest first, and then begins those that are on. Each run begins once for a
// player, and one that passed while the player was away not at all. A run that a wrong clock has ended too early goes
// on when that is put right, and ends again: an ending must pay only what it hasn't paid before.
//
// What a type of event does then is one line in the lists at the top of Settlement.cpp.
void settle(const Command &command);

// What the player is still to get of that prize for the place in a run that ends, which counts as paid from now on: all
// of it the first time, and later what a better place brings more. Empty when that is nothing.
std::optional<engine::Value> takePrizeOfPlace(const Command &command, const Run &run, const engine::Value &prize);

} // namespace gameserver
