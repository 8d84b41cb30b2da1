#pragma once

#include "engine/value/Convert.h"
#include "engine/value/Enum.h"
#include "engine/value/Value.h"

#include <optional>

// Cells of rows read as numbers, whatever they hold. Nothing when a cell is no number.
namespace reading {

std::optional<std::int64_t> wholeNumber(const engine::Value &cell); // decimals are rounded, halves to even
std::optional<double> number(const engine::Value &cell);            // "1,000.5" too
std::optional<bool> flag(const engine::Value &cell);                // "True" too, and every number but 0
int integer(const engine::Value &cell);                             // 0 when it is no number, held at the limits

// As a flag, a number, a text, a member of an enumeration or the value itself; the type's zero when it is none.
template <class T> T as(const engine::Value &cell) {
    if constexpr (std::is_same_v<T, engine::Value>)
        return cell;
    else if constexpr (std::is_same_v<T, std::string>)
        return engine::convert::toText(cell);
    else if constexpr (std::is_enum_v<T>)
        return engine::parseEnum<T>(engine::convert::toText(cell)).value_or(T{});
    else if constexpr (std::is_same_v<T, bool>)
        return flag(cell).value_or(false);
    else if constexpr (std::is_same_v<T, int>)
        return integer(cell);
    else if constexpr (std::is_same_v<T, std::int64_t>)
        return wholeNumber(cell).value_or(0);
    else
        return T(number(cell).value_or(0));
}

} // namespace reading
