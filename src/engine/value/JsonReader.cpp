// The reading half of Json.h. simdjson checks the text and walks over it on demand; lists, maps and texts are made on
// the way, without a document in between, and maps with the same keys share them.
#include "engine/value/Json.h"
#include "engine/value/MapKeys.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <algorithm>
#include <charconv>
#include <simdjson.h>
#include <unicode/utf8.h>

namespace engine {

namespace {

namespace ondemand = simdjson::ondemand;

constexpr std::size_t mostKnownKeys = 8;

// Many short texts come, so the parser's memory for them is kept. That for a longer one goes with it.
constexpr std::size_t longestShortText = 64 * 1024;

struct Malformed {
    const char *reason;
    std::size_t position;
};

// What stands behind a backslash, except "u"; 0 for what may not stand there.
char meaningOf(char name) {
    switch (name) {
    case '"':
    case '\\':
    case '/':
        return name;
    case 'b':
        return '\b';
    case 'f':
        return '\f';
    case 'n':
        return '\n';
    case 'r':
        return '\r';
    case 't':
        return '\t';
    default:
        return 0;
    }
}

// Up to the closing quote, which the library has seen; with the escapes as they stand.
std::string_view charactersOf(ondemand::raw_json_string text) {
    const char *end = text.raw();
    while (*end != '"')
        end += *end == '\\' ? 2 : 1;
    return {text.raw(), end};
}

// Tokens can't be told apart when a text isn't closed, holds a control character or isn't UTF-8.
Malformed findBrokenText(std::string_view text) {
    bool inside = false;
    std::size_t opened = 0;
    for (std::size_t at = 0; at < text.size();) {
        const std::size_t begin = at;
        UChar32 character = 0;
        U8_NEXT(text.data(), at, text.size(), character);
        if (character < 0)
            return {"a character isn't UTF-8", begin};
        if (inside && character < 0x20)
            return {"a control character stands in a text, or its closing quote is missing", begin};
        if (inside && character == '\\')
            ++at;
        if (character == '"') {
            inside = !inside;
            opened = begin;
        }
    }
    return inside ? Malformed{"a text isn't closed", opened} : Malformed{"the text ends too early", text.size()};
}

class Reader {
public:
    explicit Reader(std::string_view text);

    // Throws Malformed.
    Value read(ondemand::parser &parser);

private:
    using Keys = std::shared_ptr<MapKeys>;
    struct OpenMap {
        Keys keys;
        bool own = false; // not those of an earlier map
        bool escaped = false;
    };

    Value readValue(ondemand::value &value);
    Value readList(ondemand::value &value);
    Value readMap(ondemand::value &value);
    Value readText(ondemand::value &value, std::string_view token);
    Value readScalar(ondemand::value &value, std::string_view token);

    // Unlike the library's own, it forgives half a character.
    std::string unescape(std::string_view characters) const;
    // Puts the values from there on into a list of their own.
    std::vector<Value> takeValues(std::size_t first);

    // Where the value of the next key belongs: at the end, or in the place of an equal key.
    std::size_t placeOf(OpenMap &map, std::size_t end, std::string_view key);
    void completeKeys(OpenMap &map, std::size_t count);
    // Keys that were read before and begin with the first `count` of these, followed by `next` or by nothing.
    Keys recall(const Keys &keys, std::size_t count, std::optional<std::string_view> next) const;
    static Keys firstOf(const Keys &keys, std::size_t count);
    void remember(const Keys &keys);

    void open(const char *bracket);
    [[noreturn]] void fail(const char *reason, const char *place) const;
    [[noreturn]] void failWhereParserIs(const char *reason);

    std::string_view _text;
    // The library needs a copy with room behind it. Brackets around the text let it read a lone number or text like
    // any other, and leave it to us to say where an unfinished one ends.
    std::string _copy;
    ondemand::document _document;
    std::vector<Value> _values;   // of the lists and maps that are still open
    std::vector<Keys> _lastKeys;  // of the newest map at each depth: the next one is mostly alike
    std::vector<Keys> _knownKeys; // a few more, newest last
    std::size_t _depth = 0;
};

Reader::Reader(std::string_view text) : _text(text) {
    _copy.reserve(text.size() + 2 + simdjson::SIMDJSON_PADDING);
    _copy.append("[").append(text).append("]").append(simdjson::SIMDJSON_PADDING, ' ');
}

Value Reader::read(ondemand::parser &parser) {
    ondemand::array brackets;
    if (parser.iterate(_copy.data(), _text.size() + 2, _copy.size()).get(_document) ||
        _document.get_array().get(brackets))
        throw findBrokenText(_text);
    std::optional<Value> whole;
    for (auto element : brackets) {
        ondemand::value value;
        if (whole || element.get(value))
            failWhereParserIs("something follows the value");
        whole = readValue(value);
    }
    if (!_document.current_location().error())
        throw Malformed{"something follows the value", _text.size()};
    if (!whole)
        throw Malformed{"the text ends too early", _text.size()};
    return std::move(*whole);
}

Value Reader::readValue(ondemand::value &value) {
    const std::string_view token = value.raw_json_token();
    switch (*token.data()) {
    case '{':
        open(token.data());
        return readMap(value);
    case '[':
        open(token.data());
        return readList(value);
    case '"':
        return readText(value, token);
    default:
        return readScalar(value, token);
    }
}

Value Reader::readList(ondemand::value &list) {
    const std::size_t first = _values.size();
    for (auto element : list.get_array()) {
        ondemand::value value;
        if (element.get(value))
            failWhereParserIs("\",\" or \"]\" is missing");
        _values.push_back(readValue(value));
    }
    --_depth;
    return ValueList(takeValues(first));
}

Value Reader::readMap(ondemand::value &object) {
    const std::size_t first = _values.size();
    OpenMap map{_lastKeys[_depth]};
    for (auto entry : object.get_object()) {
        ondemand::field field;
        if (std::move(entry).get(field))
            failWhereParserIs("a key, \":\", \",\" or \"}\" is missing");
        const std::size_t end = _values.size() - first;
        const std::size_t place = placeOf(map, end, charactersOf(field.key()));
        Value value = readValue(field.value());
        if (place == end)
            _values.push_back(std::move(value));
        else
            _values[first + place] = std::move(value);
    }
    const std::size_t count = _values.size() - first;
    if (count)
        completeKeys(map, count);
    --_depth;
    return count ? ValueMap(std::move(map.keys), takeValues(first)) : ValueMap();
}

// Most maps have the keys of the one before, which are then only compared. The first different one begins keys of its
// own.
std::size_t Reader::placeOf(OpenMap &map, std::size_t end, std::string_view key) {
    if (!map.own) {
        if (map.keys && end < map.keys->size() && (*map.keys)[end] == key)
            return end;
        if (Keys other = recall(map.keys, end, key)) {
            map.keys = std::move(other);
            return end;
        }
        map.keys = firstOf(map.keys, end);
        map.own = true;
    }
    const bool plain = key.find('\\') == key.npos;
    const std::string unescaped = plain ? std::string() : unescape(key);
    const std::string_view name = plain ? key : unescaped;
    map.escaped |= !plain;
    const std::size_t known = map.keys->find(name);
    if (known != MapKeys::none)
        return known;
    map.keys->add(name);
    return end;
}

void Reader::completeKeys(OpenMap &map, std::size_t count) {
    if (map.keys->size() != count) {
        Keys shorter = recall(map.keys, count, {});
        map.keys = shorter ? std::move(shorter) : firstOf(map.keys, count);
    }
    // The next map's keys are compared as they stand in the text, with their escapes.
    if (!map.escaped)
        remember(map.keys);
}

Value Reader::readText(ondemand::value &value, std::string_view token) {
    if (value.get_raw_json_string().error()) // only moves the parser on
        fail("there is no value", token.data());
    const std::string_view characters = token.substr(1, token.rfind('"') - 1); // blanks may follow
    if (characters.find('\\') == characters.npos)
        return characters;
    return unescape(characters);
}

Value Reader::readScalar(ondemand::value &value, std::string_view token) {
    const char first = *token.data();
    if (first == '-' || (first >= '0' && first <= '9')) {
        if (std::int64_t integer = 0; !value.get_int64().get(integer))
            return integer;
        if (double number = 0; !value.get_double().get(number))
            return number;
        fail("a number is malformed or out of range", token.data());
    }
    if (bool flag = false; first != 'n' && !value.get_bool().get(flag))
        return flag;
    if (bool isNull = false; value.is_null().get(isNull) || !isNull)
        fail("there is no value", token.data());
    return {};
}

std::string Reader::unescape(std::string_view characters) const {
    const auto unit = [&](std::size_t at) {
        unsigned code = 0;
        const char *const begin = characters.data() + at;
        const bool complete =
            at + 4 <= characters.size() && std::from_chars(begin, begin + 4, code, 16).ptr == begin + 4;
        if (!complete)
            fail("an escape is malformed", characters.data());
        return code;
    };
    std::string text;
    text.reserve(characters.size());
    for (std::size_t at = 0; at < characters.size();) {
        const std::size_t escape = std::min(characters.find('\\', at), characters.size());
        text += characters.substr(at, escape - at);
        if (escape == characters.size())
            break;
        at = escape + 2;
        if (characters[escape + 1] != 'u') {
            const char meaning = meaningOf(characters[escape + 1]);
            if (!meaning)
                fail("an escape is malformed", characters.data());
            text += meaning;
            continue;
        }
        unsigned code = unit(at);
        at += 4;
        const bool paired = U16_IS_LEAD(code) && characters.substr(at, 2) == "\\u" && U16_IS_TRAIL(unit(at + 2));
        if (paired) {
            code = unsigned(U16_GET_SUPPLEMENTARY(code, unit(at + 2)));
            at += 6;
        } else if (U_IS_SURROGATE(code)) {
            code = 0xFFFD; // half a character: somebody cut a text in the middle of an emoji
        }
        char bytes[4];
        int length = 0;
        U8_APPEND_UNSAFE(bytes, length, code);
        text.append(bytes, std::size_t(length));
    }
    return text;
}

std::vector<Value> Reader::takeValues(std::size_t first) {
    const auto begin = _values.begin() + std::ptrdiff_t(first);
    std::vector<Value> values(std::make_move_iterator(begin), std::make_move_iterator(_values.end()));
    _values.resize(first);
    return values;
}

Reader::Keys Reader::recall(const Keys &keys, std::size_t count, std::optional<std::string_view> next) const {
    for (auto known = _knownKeys.rbegin(); known != _knownKeys.rend(); ++known) {
        const MapKeys &other = **known;
        if (next ? other.size() <= count || other[count] != *next : other.size() != count)
            continue;
        std::size_t same = 0;
        while (same < count && other[same] == (*keys)[same])
            ++same;
        if (same == count)
            return *known;
    }
    return nullptr;
}

Reader::Keys Reader::firstOf(const Keys &keys, std::size_t count) {
    auto first = std::make_shared<MapKeys>();
    for (std::size_t position = 0; position < count; ++position)
        first->add((*keys)[position]);
    return first;
}

void Reader::remember(const Keys &keys) {
    if (_lastKeys[_depth] == keys)
        return;
    _lastKeys[_depth] = keys;
    if (std::find(_knownKeys.begin(), _knownKeys.end(), keys) != _knownKeys.end())
        return;
    if (_knownKeys.size() == mostKnownKeys)
        _knownKeys.erase(_knownKeys.begin());
    _knownKeys.push_back(keys);
}

void Reader::open(const char *bracket) {
    if (_depth == json::deepest)
        fail("too many lists and maps inside one another", bracket);
    if (++_depth >= _lastKeys.size())
        _lastKeys.resize(_depth + 1);
}

void Reader::fail(const char *reason, const char *place) const {
    const auto position = std::size_t(std::max<std::ptrdiff_t>(place - _copy.data() - 1, 0));
    if (position >= _text.size())
        throw Malformed{"the text ends too early", _text.size()};
    throw Malformed{reason, position};
}

void Reader::failWhereParserIs(const char *reason) {
    const char *place = nullptr;
    fail(reason, _document.current_location().get(place) ? &_copy.back() : place);
}

// At the end of the process it goes before the last settings are written.
thread_local bool isKeptParserGone = false;
struct KeptParser {
    ondemand::parser parser;
    ~KeptParser() { isKeptParserGone = true; }
};

} // namespace

Value json::decode(std::string_view text, std::string *error) {
    if (error)
        *error = text.empty() ? "the text ends too early in line 1" : "";
    if (text.empty()) // as many cells of the game tables are; an exception would take longer than to read a full one
        return {};
    thread_local KeptParser kept;
    ondemand::parser forLongText;
    try {
        return Reader(text).read(text.size() <= longestShortText && !isKeptParserGone ? kept.parser : forLongText);
    } catch (const Malformed &malformed) {
        const auto line = 1 + std::ranges::count(text.substr(0, malformed.position), '\n');
        if (error)
            *error = std::string(malformed.reason) + " in line " + std::to_string(line);
        return {};
    }
}

} // namespace engine
