#include "engine/value/Json.h"

#include "engine/value/Convert.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <simdjson.h>

namespace engine::json {

namespace {

constexpr int deepest = 500;

Value read(const simdjson::dom::element &element) {
    using simdjson::dom::element_type;
    switch (element.type()) {
    case element_type::ARRAY: {
        ValueList list;
        for (const auto &item : simdjson::dom::array(element))
            list.add(read(item));
        return list;
    }
    case element_type::OBJECT: {
        ValueMap map;
        for (const auto &field : simdjson::dom::object(element))
            map.set(field.key, read(field.value));
        return map;
    }
    case element_type::INT64:
        return element.get_int64().value_unsafe();
    case element_type::UINT64:
    case element_type::DOUBLE:
        return element.get_double().value_unsafe();
    case element_type::STRING:
        return element.get_string().value_unsafe();
    case element_type::BOOL:
        return element.get_bool().value_unsafe();
    default:
        return {};
    }
}

// How many bytes the UTF-8 character at the beginning takes; 0 when it is malformed.
std::size_t characterLength(std::string_view text) {
    const auto byte = [&](std::size_t index) { return index < text.size() ? std::uint8_t(text[index]) : 0; };
    const auto follows = [&](std::size_t index) { return (byte(index) & 0xC0) == 0x80; };
    const unsigned first = byte(0);
    const unsigned second = byte(1);
    if (first < 0x80)
        return 1;
    if (first >= 0xC2 && first < 0xE0)
        return follows(1) ? 2 : 0;
    if (first >= 0xE0 && first < 0xF0) {
        const bool allowed = (first != 0xE0 || second >= 0xA0) && (first != 0xED || second < 0xA0);
        return allowed && follows(1) && follows(2) ? 3 : 0;
    }
    if (first >= 0xF0 && first < 0xF5) {
        const bool allowed = (first != 0xF0 || second >= 0x90) && (first != 0xF4 || second < 0x90);
        return allowed && follows(1) && follows(2) && follows(3) ? 4 : 0;
    }
    return 0;
}

class Writer {
public:
    void write(const Value &value, int depth);

    std::string text;

private:
    void writeText(std::string_view characters);
    std::size_t escape(std::string_view rest);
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
    std::size_t plain = 0;
    for (std::size_t at = 0; at < characters.size();) {
        const std::uint8_t byte = std::uint8_t(characters[at]);
        if (byte >= 0x20 && byte < 0x80 && byte != '"' && byte != '\\') {
            ++at;
            continue;
        }
        if (const std::size_t length = byte >= 0x80 ? characterLength(characters.substr(at, 4)) : 0) {
            at += length;
            continue;
        }
        text += characters.substr(plain, at - plain);
        at += escape(characters.substr(at));
        plain = at;
    }
    text += characters.substr(plain);
    text += '"';
}

// Writes the first byte of what can't stand as it is, and tells how many bytes that took.
std::size_t Writer::escape(std::string_view rest) {
    static constexpr std::string_view plain = "\"\\\b\f\n\r\t";
    static constexpr std::string_view names = "\"\\bfnrt";
    const std::uint8_t byte = std::uint8_t(rest[0]);
    if (byte >= 0x80) {
        text += "\uFFFD";
    } else if (const std::size_t known = plain.find(rest[0]); known != plain.npos) {
        text += '\\';
        text += names[known];
    } else {
        text += byte < 0x10 ? "\\u000" : "\\u001";
        text += "0123456789abcdef"[byte & 15];
    }
    return 1;
}

} // namespace

Value decode(std::string_view text, std::string *error) {
    simdjson::dom::parser parser;
    simdjson::dom::element root;
    const auto code = parser.parse(text.data(), text.size()).get(root);
    if (!code)
        return read(root);
    if (error)
        *error = simdjson::error_message(code);
    return {};
}

std::string encode(const Value &value) {
    Writer writer;
    writer.write(value, 0);
    return std::move(writer.text);
}

} // namespace engine::json
