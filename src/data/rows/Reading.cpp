/*
 * Each reader tries the cell's kind in turn: a number as it is, a flag as 0 or 1, and anything
 * else by parsing its text. `flag` builds on `number`, and `integer` on `wholeNumber`.
 */
#include "data/rows/Reading.h"

#include "engine/value/Convert.h"

#include <limits>

using namespace engine;

std::optional<std::int64_t> reading::wholeNumber(const Value &cell) {
    if (cell.isNumber())
        return cell.integer();
    if (cell.kind() == Value::Kind::Bool)
        return cell.flag();
    return convert::parseInteger(cell.text());
}

std::optional<double> reading::number(const Value &cell) {
    if (cell.isNumber())
        return cell.number();
    if (cell.kind() == Value::Kind::Bool)
        return cell.flag();
    const std::string_view text = cell.text();
    // "1,000.5" becomes "1000.5", but "1.000,5" is refused, as its comma follows the point.
    // Without a point, `find` gives `npos`, so "1,000" passes.
    const std::size_t comma = text.find(',');
    if (comma == text.npos)
        return convert::parseNumber(text);
    // Separators stand between digits in front of the decimal point.
    if (comma == 0 || text.find_last_of(',') > text.find('.'))
        return {};
    std::string digits(text);
    std::erase(digits, ',');
    return convert::parseNumber(digits);
}

std::optional<bool> reading::flag(const Value &cell) {
    if (const auto count = number(cell))
        return *count != 0;
    if (cell.text() == "True" || cell.text() == "true")
        return true;
    if (cell.text() == "False" || cell.text() == "false")
        return false;
    return {};
}

int reading::integer(const Value &cell) {
    using Limits = std::numeric_limits<int>;
    // Clamped while still 64 bits wide: 3000000000 gives 2147483647 instead of wrapping round.
    return int(std::clamp<std::int64_t>(wholeNumber(cell).value_or(0), Limits::min(), Limits::max()));
}
