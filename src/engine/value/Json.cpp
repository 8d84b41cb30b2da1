#include "engine/value/Json.h"

#include "engine/value/Convert.h"
#include "engine/value/JsonReader.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <unicode/utf8.h>

namespace engine::json {

namespace {

constexpr int deepest = 500;

class Writer {
public:
    void write(const Value &value, int depth);

    std::string text;

private:
    void writeText(std::string_view characters);
    void writeEscaped(UChar32 character);
};

void Writer::write(const Value &value, int depth) {
    switch (value.kind()) {
    case Value::Kind::Bool:
        text += value.flag() ? "true" : "false";
        return;
    case Value::Kind::Int:
    case Value::Kind::Long:
    case Value::Kind::Float:
    case Value::Kind::Double:
        text += std::isfinite(value.number()) ? convert::toText(value) : "null";
        return;
    case Value::Kind::Text:
        writeText(value.text());
        return;
    case Value::Kind::List:
        if (depth == deepest)
            break;
        text += '[';
        for (const Value &item : value.list()) {
            write(item, depth + 1);
            text += ',';
        }
        text.back() == ',' ? text.back() = ']' : (text += ']').back();
        return;
    case Value::Kind::Map:
        if (depth == deepest)
            break;
        text += '{';
        for (const auto &[key, item] : value.map()) {
            writeText(key);
            text += ':';
            write(item, depth + 1);
            text += ',';
        }
        text.back() == ',' ? text.back() = '}' : (text += '}').back();
        return;
    default:
        break;
    }
    text += "null";
}

void Writer::writeText(std::string_view characters) {
    text += '"';
    std::size_t written = 0;
    for (std::size_t at = 0; at < characters.size();) {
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

Value decode(std::string_view text, std::string *error) {
    JsonReader reader(text);
    Value value = reader.read();
    if (error)
        *error = reader.error();
    return value;
}

std::string encode(const Value &value) {
    Writer writer;
    writer.write(value, 0);
    return std::move(writer.text);
}

} // namespace engine::json
