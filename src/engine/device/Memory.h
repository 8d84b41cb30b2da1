#pragma once

namespace engine {

// The system clears memory when a program uses it for the first time, and may take longer for that than a frame has.
// This has it done beside the game's start, for as much as the first screens need. Call it first of all.
void fetchMemory();

} // namespace engine
