/*
 * Turns loosely typed values and texts into the types that callers want. The JSON getters answer
 * an entry of the wrong kind with none, whereas lists, Base64 and colours that can't be read throw
 * convert::Failure. Number lists and comma-separated colours both go through partOf, which checks
 * the index.
 */
#include "core/values/Conversion.h"

#include "data/tables/ValueLookup.h"
#include "engine/object/FieldType.h"
#include "engine/value/Pattern.h"

#include <cstdio>

using namespace engine;

namespace {

// The counterpart of ToList for maps: a wrong kind becomes none, so callers have a single case to
// check.
Value mapOrNone(const Value &value) {
    return value.isMap() ? value : Value();
}

std::string_view partOf(std::string_view list, std::size_t index, char separator) {
    // The list is split anew for each number that is asked for, so reading a colour splits it
    // three times.
    const auto parts = splitFieldText(list, separator);
    if (index >= parts.size())
        throw convert::Failure("the list " + std::string(list) + " has no number " + std::to_string(index));
    return parts[index];
}

// One of the colours in "255,128,0".
float shade(std::string_view list, std::size_t index) {
    // Brings 0 to 255 into the range 0 to 1: 128 becomes about 0.502. Larger numbers are not held
    // back here.
    return Helpers::ConvertToSingle(partOf(list, index, ',')) / 255;
}

} // namespace

std::vector<int> Helpers::ConvertToIntList(const ValueList &list) {
    std::vector<int> numbers;
    numbers.reserve(list.size());
    for (const Value &value : list)
        numbers.push_back(ToInt32(value));
    return numbers;
}

Value Helpers::ToList(const Value &value) {
    return value.isList() ? value : Value();
}

Value Helpers::jsonArray(const Value &within, std::string_view key) {
    return ToList(within[key]);
}
Value Helpers::jsonArray(const Value &within, std::size_t index) {
    return ToList(within[index]);
}
Value Helpers::jsonDictionary(const Value &within, std::string_view key) {
    return mapOrNone(within[key]);
}
Value Helpers::jsonDictionary(const Value &within, std::size_t index) {
    return mapOrNone(within[index]);
}

int Helpers::intFromCommaList(std::string_view list, std::size_t index, char separator) {
    return ToInt32(partOf(list, index, separator));
}

std::string Helpers::Base64Decode(std::string_view text) {
    auto decoded = digest::base64Decode(text);
    if (!decoded)
        throw convert::Failure("this is no Base64");
    return *std::move(decoded);
}

std::string Helpers::colorToString(const Colour &colour) {
    // Room for "#", eight digits and the closing null.
    char text[10];
    const std::uint32_t parts = colour.packed();
    // The bytes are printed from the lowest up, which puts the top byte of the packed colour at
    // the end of the text.
    std::snprintf(text, sizeof text, "#%02X%02X%02X%02X", parts & 255, parts >> 8 & 255, parts >> 16 & 255,
                  parts >> 24);
    return text;
}

Colour Helpers::stringToColor(std::string_view text) {
    if (text.starts_with('#'))
        text.remove_prefix(1);
    // The length alone does not decide: "10,0,0" has six characters too. What Colour::parse does
    // not accept goes on to be read as a list.
    if (text.size() == 6 || text.size() == 8)
        if (const auto colour = Colour::parse("#" + std::string(text)))
            return *colour;
    // Fewer than three numbers throw in partOf; a fourth is ignored.
    return {shade(text, 0), shade(text, 1), shade(text, 2)};
}

bool Helpers::IsStringClean(std::string_view text) {
    return !text.empty() && text != "[]" && text != "0";
}

bool Helpers::isEmailValid(std::string_view email) {
    static const Pattern address(R"(^[^@\s]+@[^@\s]+\.[^@\s]+$)");
    return address.matches(email);
}

Value DictionaryExtensions::Get(const ValueMap &map, std::string_view key) {
    return ValueLookup::Lookup(map[key]);
}
