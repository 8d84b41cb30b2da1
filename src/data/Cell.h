#pragma once

#include "engine/value/Value.h"

// What a cell of a game table reads as. One that is no number reads as 0: a slip in the tables must not stop the game.
namespace cell {

std::int64_t whole(const engine::Value &cell);
int whole32(const engine::Value &cell); // held at the limits of its range
float number(const engine::Value &cell);

} // namespace cell
