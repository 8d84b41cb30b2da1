#include "engine/value/JsonReader.h"

#include "engine/value/Json.h"
#include "engine/value/MapKeys.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <charconv>
#include <simdjson.h>
#include <unicode/utf8.h>

namespace engine {

namespace {

constexpr std::size_t mostKnownKeys = 8;

// Small enough for the tokens to stay in the processor's cache.
constexpr std::size_t usualPiece = 64 * 1024;

bool isBlank(char character) {
    return character == ' ' || character == '\n' || character == '\r' || character == '\t';
}

bool isDigit(char character) {
    return character >= '0' && character <= '9';
}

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

// What the library needs to find the tokens of a piece. The usual one is kept, since many short texts come; a larger
// one goes when the next text is read.
std::unique_ptr<simdjson::internal::dom_parser_implementation> &tokenFinder(std::size_t size) {
    thread_local std::unique_ptr<simdjson::internal::dom_parser_implementation> finder;
    const bool fits = finder && finder->capacity() >= size && (finder->capacity() == usualPiece || size > usualPiece);
    if (!fits &&
        simdjson::get_active_implementation()->create_dom_parser_implementation(std::max(size, usualPiece), 1, finder))
        throw std::bad_alloc();
    return finder;
}

} // namespace

struct JsonReader::Malformed {
    const char *reason;
    std::size_t position;
};

struct JsonReader::OpenMap {
    Keys keys;
    bool own = false; // not those of an earlier map
    bool escaped = false;
};

JsonReader::JsonReader(std::string_view text) : _text(text), _piece(text.substr(0, 0)) {}

JsonReader::~JsonReader() = default;

Value JsonReader::read() {
    try {
        findTokens();
        Value value = readValue();
        if (position() != _text.size())
            fail("something follows the value");
        return value;
    } catch (const Malformed &malformed) {
        const auto line = 1 + std::count(_text.begin(), _text.begin() + std::ptrdiff_t(malformed.position), '\n');
        _error = std::string(malformed.reason) + " in line " + std::to_string(line);
        return {};
    }
}

// The text is taken in pieces that end behind a comma. Where that comma stood inside a text, the piece isn't closed,
// and a larger one is tried.
void JsonReader::findTokens() {
    const std::string_view rest = _text.substr(std::size_t(_piece.data() + _piece.size() - _text.data()));
    for (std::size_t size = usualPiece;; size *= 2) {
        _piece = rest;
        if (size < rest.size()) {
            const std::size_t comma = rest.rfind(",\"", size - 2);
            if (comma == rest.npos)
                continue;
            _piece = rest.substr(0, comma + 1);
        }
        auto &finder = tokenFinder(_piece.size());
        const auto *bytes = reinterpret_cast<const std::uint8_t *>(_piece.data());
        const auto error = finder->stage1(bytes, _piece.size(), simdjson::stage1_mode::regular);
        _next = finder->structural_indexes.get();
        if (!error)
            return;
        if (error != simdjson::UNCLOSED_STRING || _piece.size() == rest.size())
            throw findBrokenText();
    }
}

Value JsonReader::readValue() {
    switch (token()) {
    case '{':
        return readMap();
    case '[':
        return readList();
    case '"':
        return readText();
    default:
        return readScalar();
    }
}

Value JsonReader::readList() {
    open();
    const std::size_t first = _values.size();
    if (!take(']')) {
        do
            _values.push_back(readValue());
        while (takeComma());
        if (!take(']'))
            fail("\",\" or \"]\" is missing");
    }
    --_depth;
    return ValueList(takeValues(first));
}

Value JsonReader::readMap() {
    open();
    const std::size_t first = _values.size();
    OpenMap map{_lastKeys[_depth]};
    if (!take('}')) {
        do {
            const std::size_t end = _values.size() - first;
            const std::size_t place = takeKey(map, end);
            if (!take(':'))
                fail("\":\" is missing");
            Value value = readValue();
            if (place == end)
                _values.push_back(std::move(value));
            else
                _values[first + place] = std::move(value);
        } while (takeComma());
        if (!take('}'))
            fail("\",\" or \"}\" is missing");
    }
    const std::size_t count = _values.size() - first;
    if (count)
        completeKeys(map, count);
    --_depth;
    return count ? ValueMap(std::move(map.keys), takeValues(first)) : ValueMap();
}

// Most maps have the keys of the one before, which are then only compared. The first different one begins keys of its
// own.
std::size_t JsonReader::takeKey(OpenMap &map, std::size_t end) {
    const std::string_view key = takeQuoted();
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

void JsonReader::completeKeys(OpenMap &map, std::size_t count) {
    if (map.keys->size() != count) {
        Keys shorter = recall(map.keys, count, {});
        map.keys = shorter ? std::move(shorter) : firstOf(map.keys, count);
    }
    // The next map's keys are compared as they stand in the text, with their escapes.
    if (!map.escaped)
        remember(map.keys);
}

Value JsonReader::readText() {
    const std::string_view characters = takeQuoted();
    if (characters.find('\\') == characters.npos)
        return characters;
    return unescape(characters);
}

Value JsonReader::readScalar() {
    const std::size_t begin = *_next;
    if (begin == _piece.size())
        fail("the text ends too early");
    std::size_t end = _next[1];
    while (isBlank(_piece[end - 1]))
        --end;
    const std::string_view word = _piece.substr(begin, end - begin);
    Value value;
    if (word[0] == '-' || isDigit(word[0]))
        value = readNumber(word);
    else if (word == "true" || word == "false")
        value = word == "true";
    else if (word != "null")
        fail("there is no value");
    ++_next;
    return value;
}

Value JsonReader::readNumber(std::string_view digits) {
    const char *const end = digits.data() + digits.size();
    const char *at = digits.data();
    const auto skipDigits = [&] {
        const char *const begin = at;
        while (at != end && isDigit(*at))
            ++at;
        return at != begin;
    };
    at += *at == '-';
    const bool leadingZero = end - at > 1 && at[0] == '0' && isDigit(at[1]);
    bool wellFormed = skipDigits() && !leadingZero;
    const bool whole = at == end;
    if (at != end && *at == '.')
        wellFormed &= (++at, skipDigits());
    if (at != end && (*at == 'e' || *at == 'E')) {
        ++at;
        at += at != end && (*at == '+' || *at == '-');
        wellFormed &= skipDigits();
    }
    if (!wellFormed || at != end)
        fail("a number is malformed");
    std::int64_t integer = 0;
    if (whole && std::from_chars(digits.data(), end, integer).ec == std::errc())
        return integer;
    double number = 0;
    if (std::from_chars(digits.data(), end, number).ec != std::errc())
        fail("a number is out of range");
    return number;
}

std::string_view JsonReader::takeQuoted() {
    if (token() != '"')
        fail("a key is missing");
    const std::size_t begin = *_next++ + 1;
    std::size_t end = *_next - 1;
    while (_piece[end] != '"')
        --end;
    return _piece.substr(begin, end - begin);
}

std::string JsonReader::unescape(std::string_view characters) const {
    const auto unit = [&](std::size_t at) {
        unsigned code = 0;
        const char *const begin = characters.data() + at;
        const bool complete =
            at + 4 <= characters.size() && std::from_chars(begin, begin + 4, code, 16).ptr == begin + 4;
        if (!complete)
            fail("an escape is malformed");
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
                fail("an escape is malformed");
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

std::vector<Value> JsonReader::takeValues(std::size_t first) {
    const auto begin = _values.begin() + std::ptrdiff_t(first);
    std::vector<Value> values(std::make_move_iterator(begin), std::make_move_iterator(_values.end()));
    _values.resize(first);
    return values;
}

JsonReader::Keys JsonReader::recall(const Keys &keys, std::size_t count, std::optional<std::string_view> next) const {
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

JsonReader::Keys JsonReader::firstOf(const Keys &keys, std::size_t count) {
    auto first = std::make_shared<MapKeys>();
    for (std::size_t position = 0; position < count; ++position)
        first->add((*keys)[position]);
    return first;
}

void JsonReader::remember(const Keys &keys) {
    if (_lastKeys[_depth] == keys)
        return;
    _lastKeys[_depth] = keys;
    if (std::find(_knownKeys.begin(), _knownKeys.end(), keys) != _knownKeys.end())
        return;
    if (_knownKeys.size() == mostKnownKeys)
        _knownKeys.erase(_knownKeys.begin());
    _knownKeys.push_back(keys);
}

bool JsonReader::take(char expected) {
    const bool found = token() == expected;
    _next += found;
    return found;
}

bool JsonReader::takeComma() {
    if (!take(','))
        return false;
    if (*_next == _piece.size())
        findTokens();
    return true;
}

void JsonReader::open() {
    if (_depth == json::deepest)
        fail("too many lists and maps inside one another");
    ++_next;
    if (++_depth >= _lastKeys.size())
        _lastKeys.resize(_depth + 1);
}

void JsonReader::fail(const char *reason) const {
    throw Malformed{reason, position()};
}

// Tokens can't be told apart when a text isn't closed, holds a control character or isn't UTF-8.
JsonReader::Malformed JsonReader::findBrokenText() const {
    bool inside = false;
    std::size_t opened = 0;
    for (std::size_t at = 0; at < _text.size();) {
        const std::size_t begin = at;
        UChar32 character = 0;
        U8_NEXT(_text.data(), at, _text.size(), character);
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
    return inside ? Malformed{"a text isn't closed", opened} : Malformed{"the text ends too early", _text.size()};
}

} // namespace engine
