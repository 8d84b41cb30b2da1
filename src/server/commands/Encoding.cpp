/*
 * Writes the values of command parameters as text. Both floating-point types share one helper, and
 * maps and JSON lists go through the engine's encoder.
 */
#include "server/commands/Encoding.h"

#include "engine/value/Json.h"
#include "engine/value/ValueList.h"

#include <algorithm>
#include <charconv>

using namespace engine;

namespace command {

// The digits are significant ones, and trailing zeros fall away: with 7 digits 0.1f gives "0.1",
// and 1e10f gives "1e+10", which becomes "1E+10".
template <class Number> static std::string general(Number number, int digits) {
    char text[32];
    char *end = std::to_chars(text, text + sizeof text, number, std::chars_format::general, digits).ptr;
    std::replace(text, end, 'e', 'E');
    return {text, end};
}

std::string encode(int number) {
    return std::to_string(number);
}
std::string encode(bool flag) {
    return flag ? "1" : "0";
}
std::string encode(float number) {
    return general(number, 7);
}
std::string encode(double number) {
    return general(number, 15);
}

std::string encode(const ValueMap &map) {
    return json::encode(map);
}

std::string joined(const std::vector<std::string> &texts) {
    std::string all;
    // The comma goes before each text but the first, so an empty list gives an empty text.
    for (std::size_t i = 0; i < texts.size(); ++i)
        all += (i ? "," : "") + texts[i];
    return all;
}

std::string joined(const std::vector<int> &numbers) {
    std::string all;
    for (std::size_t i = 0; i < numbers.size(); ++i)
        all += (i ? ", " : "") + std::to_string(numbers[i]);
    return all;
}

// Quotes keep a comma inside a text from splitting it, unlike in joined.
std::string jsonList(const std::vector<std::string> &texts) {
    ValueList list;
    for (const std::string &text : texts)
        list.add(text);
    return json::encode(list);
}

} // namespace command
