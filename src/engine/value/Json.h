#pragma once

#include "engine/value/Value.h"

namespace engine::json {

// So many lists and maps may lie inside one another.
inline constexpr std::size_t deepest = 500;

// Whole numbers become 64-bit integers, other numbers doubles. Malformed text gives none, never an exception; `error`
// then says what is wrong and in which line.
Value decode(std::string_view text, std::string *error = nullptr);

// Compact, in the order of the map. What JSON can't hold is written as null, and so is what lies too deep.
std::string encode(const Value &value);

} // namespace engine::json
