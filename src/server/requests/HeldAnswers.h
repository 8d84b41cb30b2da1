#pragma once

#include "engine/value/ValueMap.h"

#include <functional>
#include <string_view>

// The data instructions of answers, which wait while the screen shows the state before them.
namespace HeldAnswers {

// Two kinds of hold. The action ends one; so does the time, when it isn't 0.
//
// Nothing is applied.
std::function<void()> holdAll(float latest);
void releaseAll();
// What the player is about to be shown waits: the answers of the commands that pay (see `CommandTraits`), but for the
// player's own row, `users`. Of later answers only the rows that those carry too wait for their turn.
std::function<void()> holdPayouts(float latest);

int count(); // of holds
bool waitsForPayout(std::string_view command);

// Applies an answer, now or when it may be.
void add(const engine::ValueMap &answer, bool waitsForPayout = false);

} // namespace HeldAnswers
