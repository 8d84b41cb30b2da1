#include "engine/value/Json.h"

#include "engine/value/Convert.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <unicode/utf8.h>

namespace engine::json {

namespace {

// One of ASCII that stands in a text as it is: nearly all are.
bool isPlain(char byte) {
    return byte >= ' ' && byte <= '~' && byte != '"' && byte != '\\';
}

class Writer {
public:
    void write(const Value &value, std::size_t depth);

    std::string text;

private:
    void writeList(const ValueList &list, std::size_t depth);
    void writeMap(const ValueMap &map, std::size_t depth);
    void writeText(std::string_view characters);
    void writeEscaped(UChar32 character);
};

void Writer::write(const Value &value, std::size_t depth) {
    if (value.isText())
        writeText(value.text());
    else if (value.isNumber() && std::isfinite(value.number()))
        text += value.kind() == Value::Kind::Double ? convert::toText(value.number()) : convert::toText(value);
    else if (value.kind() == Value::Kind::Bool)
        text += value.flag() ? "true" : "false";
    else if (value.isList() && depth < deepest)
        writeList(value.list(), depth + 1);
    else if (value.isMap() && depth < deepest)
        writeMap(value.map(), depth + 1);
    else
        text += "null";
}

void Writer::writeList(const ValueList &list, std::size_t depth) {
    text += '[';
    bool first = true;
    for (const Value &value : list) {
        if (!std::exchange(first, false))
            text += ',';
        write(value, depth);
    }
    text += ']';
}

void Writer::writeMap(const ValueMap &map, std::size_t depth) {
    text += '{';
    bool first = true;
    for (const auto &[key, value] : map) {
        if (!std::exchange(first, false))
            text += ',';
        writeText(key);
        text += ':';
        write(value, depth);
    }
    text += '}';
}

void Writer::writeText(std::string_view characters) {
    text += '"';
    std::size_t written = 0;
    for (std::size_t at = 0; at < characters.size();) {
        if (isPlain(characters[at])) {
            ++at;
            continue;
        }
        const std::size_t begin = at;
        UChar32 character = 0;
        U8_NEXT(characters.data(), at, characters.size(), character);
        if (character >= 0x20 && character != '"' && character != '\\')
            continue;
        text += characters.substr(written, begin - written);
        writeEscaped(character);
        written = at;
    }
    text += characters.substr(written);
    text += '"';
}

// Negative for bytes that are no UTF-8.
void Writer::writeEscaped(UChar32 character) {
    static constexpr std::string_view meanings = "\"\\\b\f\n\r\t";
    static constexpr std::string_view names = "\"\\bfnrt";
    if (character < 0) {
        text += "\uFFFD";
        return;
    }
    text += '\\';
    if (const std::size_t known = meanings.find(char(character)); known != meanings.npos) {
        text += names[known];
    } else {
        text += character < 0x10 ? "u000" : "u001";
        text += "0123456789abcdef"[character & 15];
    }
}

} // namespace

std::string encode(const Value &value) {
    Writer writer;
    writer.write(value, 0);
    return std::move(writer.text);
}

} // namespace engine::json
