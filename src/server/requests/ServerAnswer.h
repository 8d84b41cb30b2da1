#pragma once

#include "engine/value/ValueMap.h"

#include <string>

// What every answer of the game server says beside what its caller wants to know.
namespace ServerAnswer {

// The answer as a map. Throws std::runtime_error when it isn't one.
engine::ValueMap parse(const std::string &text);

// Whether the command must be sent again, as if nothing had come. Its caller usually gets even an unreadable answer,
// such as the page of a hotel's network, and the player can try once more; but a game that was played can't be reported
// anew.
bool callsForRepeat(const std::string &text, std::string_view command);

// Sets the clock. `askedAt` is when this attempt was begun, in the device's time. False when the server has nothing
// more to say to this game: it is too old, or its player is banned.
bool receive(const engine::ValueMap &answer, double askedAt);

// Applies the data instructions, or keeps them while answers are held back. What a newer answer has told already stays:
// commands may travel side by side, and one that is sent again is answered as at first.
void apply(const engine::ValueMap &answer, bool waitsForPayout = false);

// For developers.
void logUnreadable(const std::string &why);

} // namespace ServerAnswer
