#pragma once

#include "engine/value/Value.h"

#include <optional>

// Cells of rows read as numbers, whatever they hold. Nothing when a cell is no number.
namespace reading {

std::optional<std::int64_t> wholeNumber(const engine::Value &cell); // decimals are rounded, halves to even
std::optional<double> number(const engine::Value &cell);            // "1,000.5" too
int integer(const engine::Value &cell);                             // 0 when it is no number, held at the limits

} // namespace reading
