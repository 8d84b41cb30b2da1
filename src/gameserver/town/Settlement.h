#pragma once

namespace gameserver {

class Command;

// Nothing in town happens without a request. Before each one is answered, this does what has become due for its player:
// it ends the runs that are over, the earliest first, and then begins those that are on. Each run begins and ends once
// for a player, even if the clock is set back; one that passed while the player was away does neither.
//
// What a type of event does then is one line in the lists at the top of Settlement.cpp.
void settle(const Command &command);

} // namespace gameserver
