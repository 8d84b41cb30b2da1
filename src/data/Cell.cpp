/*
 * Reads a table cell of any kind as a number, with 0 for text that can't be read and 0 or 1 for a
 * flag.
 */
#include "data/Cell.h"

#include "engine/value/Convert.h"

#include <limits>

using namespace engine;

std::int64_t cell::whole(const Value &cell) {
    return cell.isText()     ? convert::parseInteger(cell.text()).value_or(0)
           : cell.isNumber() ? cell.integer()
                             : cell.flag();
}

int cell::whole32(const Value &cell) {
    using Limits = std::numeric_limits<int>;
    // Read in 64 bits and then limited: 3000000000 becomes 2147483647 instead of wrapping to a
    // negative number.
    return int(std::clamp<std::int64_t>(whole(cell), Limits::min(), Limits::max()));
}

float cell::number(const Value &cell) {
    if (!cell.isText())
        return cell.isNumber() ? float(cell.number()) : float(cell.flag());
    if (const auto number = convert::parseNumber(cell.text()))
        return float(*number);
    // Tried only when the text as it stands is no number: "1,234.5" becomes 1234.5.
    std::string digits(cell.text());
    std::erase(digits, ','); // between the thousands
    return float(convert::parseNumber(digits).value_or(0));
}
