#include "engine/value/Convert.h"

#include "engine/base/Static.h"
#include "engine/value/Json.h"
#include "engine/value/NumberMarks.h"

#include <charconv>
#include <limits>

namespace engine::convert {

namespace {

std::string_view trimmed(std::string_view text) {
    static constexpr std::string_view blanks = " \t\n\v\f\r";
    const std::size_t first = text.find_first_not_of(blanks);
    if (first == text.npos)
        return {};
    return text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

// What stands before a number's digits and is no part of them for `std::from_chars`.
std::string_view withoutPlus(std::string_view text) {
    return text.size() > 1 && text[0] == '+' && text[1] != '-' ? text.substr(1) : text;
}

[[noreturn]] void fail(const Value &value) {
    throw Failure(value.isText() ? "\"" + std::string(value.text()) + "\" is no number" : "this value is no number");
}

template <class T> std::string shortest(T number) {
    if (std::isnan(number))
        return "NaN";
    if (std::isinf(number))
        return number > 0 ? "Infinity" : "-Infinity";
    if (number == 0)
        return "0";
    // Exponents only where the digits would be mostly zeros.
    const bool plain = std::abs(number) >= T(1e-5) && std::abs(number) < T(1e15);
    char digits[64];
    const auto end = std::to_chars(digits, std::end(digits), number,
                                   plain ? std::chars_format::fixed : std::chars_format::scientific);
    return {digits, end.ptr};
}

// Drops what binary arithmetic leaves in the last places: 0.1 + 0.2 is 0.3.
double withFifteenDigits(double number) {
    char digits[32];
    const auto end = std::to_chars(digits, std::end(digits), number, std::chars_format::general, 15);
    std::from_chars(digits, end.ptr, number);
    return number;
}

} // namespace

std::int32_t toInt32(const Value &value) {
    using Limits = std::numeric_limits<std::int32_t>;
    return std::int32_t(std::clamp<std::int64_t>(toInt64(value), Limits::min(), Limits::max()));
}

std::int64_t toInt64(const Value &value) {
    if (value.isNumber())
        return value.integer();
    if (value.isNone() || value.kind() == Value::Kind::Bool)
        return value.flag();
    if (const auto number = parseInteger(value.text()))
        return *number;
    fail(value);
}

float toFloat(const Value &value) {
    return float(toDouble(value));
}

double toDouble(const Value &value) {
    if (value.isNumber())
        return value.number();
    if (value.isNone() || value.kind() == Value::Kind::Bool)
        return value.flag();
    if (const auto number = parseNumber(value.text()))
        return *number;
    fail(value);
}

std::string toText(const Value &value) {
    switch (value.kind()) {
    case Value::Kind::Bool:
        return value.flag() ? "True" : "False";
    case Value::Kind::Int:
    case Value::Kind::Long:
        return std::to_string(value.integer());
    case Value::Kind::Float:
        return toText(float(value.number()));
    case Value::Kind::Double:
        return toText(withFifteenDigits(value.number()));
    case Value::Kind::Text:
        return std::string(value.text());
    case Value::Kind::List:
    case Value::Kind::Map:
        return json::encode(value);
    default:
        return {};
    }
}

std::string toText(double number) {
    return shortest(number);
}

std::string toText(float number) {
    return shortest(number);
}

std::optional<std::int64_t> parseInteger(std::string_view text) {
    const std::string_view digits = withoutPlus(trimmed(text));
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (digits.empty() || end != digits.data() + digits.size() || error == std::errc::invalid_argument)
        return {};
    using Limits = std::numeric_limits<std::int64_t>;
    if (error == std::errc::result_out_of_range)
        return digits[0] == '-' ? Limits::min() : Limits::max();
    return number;
}

std::optional<double> parseNumber(std::string_view text) {
    const std::string_view digits = withoutPlus(trimmed(text));
    // "nan" and "inf" are words here, not numbers.
    if (digits.find_first_of("0123456789") == digits.npos)
        return {};
    double number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (end != digits.data() + digits.size() || error != std::errc())
        return {};
    return number;
}

NumberMarks &numberMarks() {
    static Static<NumberMarks> marks;
    return *marks;
}

std::string decimals(double number, int digits, bool grouped) {
    if (!std::isfinite(number))
        return toText(number);
    // Rounds the decimal digits that a reader of the number sees: 1.005 is 1.01, whatever stands behind it in binary.
    char buffer[400];
    const auto end = std::to_chars(buffer, std::end(buffer), std::abs(number), std::chars_format::fixed);
    std::string text(buffer, end.ptr);
    std::size_t point = std::min(text.find('.'), text.size());
    text.erase(point, 1);
    const std::size_t wanted = point + std::size_t(std::max(digits, 0));
    const bool up = wanted < text.size() && text[wanted] >= '5';
    text.resize(wanted, '0');
    if (up) {
        std::size_t nines = text.find_last_not_of('9');
        if (nines == text.npos) {
            text.insert(0, 1, '0');
            ++point;
            nines = 0;
        }
        ++text[nines];
        std::fill(text.begin() + std::ptrdiff_t(nines) + 1, text.end(), '0');
    }
    const bool negative = number < 0 && text.find_first_not_of('0') != text.npos;
    const NumberMarks marks = numberMarks();
    if (point < text.size())
        text.insert(point, 1, grouped ? marks.point : '.');
    if (grouped)
        for (std::size_t comma = point; comma > 3; comma -= 3)
            text.insert(comma - 3, 1, marks.group);
    return negative ? "-" + text : text;
}

} // namespace engine::convert
