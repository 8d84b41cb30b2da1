#pragma once

#include "engine/value/ValueList.h"

#include <cstdint>
#include <string_view>

// The markup in which the tables hold prices, rewards and conditions: lists of tokens, each a map with a "type".
// Amount and Condition give them their meaning.
namespace gameserver::tokens {

// From a list or its JSON text. Lists within the list count as their tokens; anything else has none.
engine::ValueList read(const engine::Value &markup);

// The "target" of a token: a number, or a value function of the level. Held within 32 bits.
std::int64_t target(const engine::Value &token, int level);

// For checking tables; all throw std::invalid_argument. `readChecked` takes only lists, numbers and empty cells.
engine::ValueList readChecked(const engine::Value &markup);
void checkTarget(const engine::Value &token);
void checkAmount(const engine::Value &token, int level); // also for a fraction, and for less than 0
void checkCell(const engine::Value &token);
[[noreturn]] void notUnderstood(std::string_view what, const engine::Value &value);

} // namespace gameserver::tokens
