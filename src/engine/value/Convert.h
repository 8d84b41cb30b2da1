#pragma once

#include "engine/value/Value.h"

#include <optional>
#include <stdexcept>

// Conversions between loose values, numbers and texts, in the invariant culture: "." is the decimal point on every
// device.
namespace engine::convert {

// A text that is no number where one was asked for.
class Failure : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// None gives 0; decimals are rounded, halves to even; what lies beyond the range is held at its limit; texts are read
// as decimal integers, and unreadable ones throw Failure.
std::int32_t toInt32(const Value &value);
std::int64_t toInt64(const Value &value);
float toFloat(const Value &value);
double toDouble(const Value &value);

// The text form of a value: whole numbers in digits, decimals with at most 15 digits, flags as "True" and "False", none
// as the empty text, lists and maps as JSON. A plain double or float gets the shortest form that reads back the same.
std::string toText(const Value &value);
std::string toText(double number);
std::string toText(float number);

// The whole text as a number, or nothing. White space around it and a plus sign are allowed.
std::optional<std::int64_t> parseInteger(std::string_view text);
std::optional<double> parseNumber(std::string_view text);

// Halves away from zero, with exactly that many decimals; `grouped` puts "," between the thousands.
std::string decimals(double number, int digits, bool grouped = false);

} // namespace engine::convert
