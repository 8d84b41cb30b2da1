#pragma once

#include "engine/value/ValueMap.h"

#include <string>

// What every answer of the game server says beside what its caller wants to know.
namespace ServerAnswer {

// The answer as a map. Throws std::runtime_error when it isn't one.
engine::ValueMap parse(const std::string &text);

// Sets the clock and applies the data instructions, or keeps them while answers are held back. False when the server
// has nothing more to say to this game: it is too old, or its player is banned.
bool receive(const engine::ValueMap &answer, bool process = true);

// For developers.
void logUnreadable(const std::string &why);

} // namespace ServerAnswer
