#pragma once

#include "engine/value/Value.h"

#include <memory>
#include <vector>

namespace engine {

class MapKeys;

// Reads one JSON text into a value. simdjson finds where the tokens begin; this class walks over them once and makes
// lists, maps and texts at once, without a document in between.
class JsonReader {
public:
    explicit JsonReader(std::string_view text);
    ~JsonReader();

    // None when the text is malformed.
    Value read();

    // What is wrong and in which line; empty when nothing is.
    const std::string &error() const { return _error; }

private:
    using Keys = std::shared_ptr<MapKeys>;
    struct Malformed;
    struct OpenMap;

    Value readValue();
    Value readList();
    Value readMap();
    Value readText();
    Value readScalar();
    Value readNumber(std::string_view digits);

    // The next token, a text without its quotes, with its escapes.
    std::string_view takeQuoted();
    std::string unescape(std::string_view characters) const;
    // Puts the values from there on into a list of their own.
    std::vector<Value> takeValues(std::size_t first);

    // Where the value of the next key belongs: at the end, or in the place of an equal key.
    std::size_t takeKey(OpenMap &map, std::size_t end);
    void completeKeys(OpenMap &map, std::size_t count);
    // Keys that were read before and begin with the first `count` of these, followed by `next` or by nothing.
    Keys recall(const Keys &keys, std::size_t count, std::optional<std::string_view> next) const;
    static Keys firstOf(const Keys &keys, std::size_t count);
    void remember(const Keys &keys);

    void findTokens();
    char token() const { return *_next < _piece.size() ? _piece[*_next] : '\0'; }
    std::size_t position() const { return std::size_t(_piece.data() - _text.data()) + *_next; }
    // Whether that token comes next; if so, it is taken.
    bool take(char expected);
    bool takeComma();
    void open();
    [[noreturn]] void fail(const char *reason) const;
    Malformed findBrokenText() const;

    std::string_view _text;
    std::string_view _piece;              // of the text, whose tokens are known
    const std::uint32_t *_next = nullptr; // where the next token begins in it
    std::vector<Value> _values;           // of the lists and maps that are still open
    std::vector<Keys> _lastKeys;          // of the newest map at each depth: the next one is mostly alike
    std::vector<Keys> _knownKeys;         // a few more, newest last
    std::size_t _depth = 0;
    std::string _error;
};

} // namespace engine
