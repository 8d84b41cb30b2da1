#pragma once

namespace gameserver {

class Command;

// What was done while the clock was a year ahead would keep the player waiting for that year once it is put right. This
// has all such waits begin now.
void pullBackWaits(const Command &command);

} // namespace gameserver
