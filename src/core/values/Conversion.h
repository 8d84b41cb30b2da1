#pragma once

#include "engine/draw/Colour.h"
#include "engine/value/Convert.h"
#include "engine/value/Digest.h"
#include "engine/value/Enum.h"
#include "engine/value/Json.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <string>
#include <vector>

// Loose values and texts as the types that the game needs, by their names in game data and tutorials. What no value
// fits throws engine::convert::Failure.
namespace Helpers {

inline int ToInt32(const engine::Value &value) {
    return engine::convert::toInt32(value);
}
inline std::int64_t ToInt64(const engine::Value &value) {
    return engine::convert::toInt64(value);
}
inline float ConvertToSingle(const engine::Value &value) {
    return engine::convert::toFloat(value);
}
std::vector<int> ConvertToIntList(const engine::ValueList &list);
// The member of that name, with exactly these letters, or of that number.
template <engine::Enumeration T> T ParseEnum(const engine::Value &source) {
    const std::string text = engine::convert::toText(source);
    if (const auto member = engine::parseEnum<T>(text))
        return *member;
    throw engine::convert::Failure("nothing is called \"" + text + "\"");
}
// The value if it is a list, else none.
engine::Value ToList(const engine::Value &value);

inline engine::Value jsonDecode(std::string_view text) {
    return engine::json::decode(text);
}
inline std::string jsonEncode(const engine::Value &value) {
    return engine::json::encode(value);
}
// None when there is no such entry, or one of another kind.
engine::Value jsonArray(const engine::Value &within, std::string_view key);
engine::Value jsonArray(const engine::Value &within, std::size_t index);
engine::Value jsonDictionary(const engine::Value &within, std::string_view key);
engine::Value jsonDictionary(const engine::Value &within, std::size_t index);

// The number at that place of "3,5,8".
int intFromCommaList(std::string_view list, std::size_t index, char separator = ',');

inline std::string MD5(std::string_view text) {
    return engine::digest::md5(text);
}
inline std::string Base64Encode(std::string_view text) {
    return engine::digest::base64Encode(text);
}
std::string Base64Decode(std::string_view text);

std::string colorToString(const engine::Colour &colour); // "#FF8000FF"
// From "#FF8000", "FF8000FF" or "255,128,0".
engine::Colour stringToColor(std::string_view text);

bool IsStringClean(std::string_view text); // says something: not empty, "0" or "[]"
bool isEmailValid(std::string_view email);

} // namespace Helpers

namespace DictionaryExtensions {

// The entry of that name, or what it stands for when it is a lookup cell; see ValueLookup.h.
engine::Value Get(const engine::ValueMap &map, std::string_view key);

} // namespace DictionaryExtensions
