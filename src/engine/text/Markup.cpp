#include "engine/text/Markup.h"

#include "engine/value/Convert.h"

#include <cmath>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace engine {

namespace {

constexpr std::size_t longestTag = 256;
constexpr std::string_view joiner = "\u2060"; // invisible; behind a "<" it says that no tag begins there

std::string_view withoutQuotes(std::string_view text) {
    if (text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front())
        return text.substr(1, text.size() - 2);
    return text;
}

std::optional<Colour> readColour(std::string_view text) {
    static constexpr std::pair<std::string_view, std::uint32_t> basic[] = {
        {"red", 0xFF0000},    {"green", 0x008000},  {"blue", 0x0000FF},    {"yellow", 0xFFFF00}, {"orange", 0xFFA500},
        {"purple", 0x800080}, {"cyan", 0x00FFFF},   {"magenta", 0xFF00FF}, {"grey", 0x808080},   {"gray", 0x808080},
        {"brown", 0xA52A2A},  {"silver", 0xC0C0C0}, {"lime", 0x00FF00},    {"aqua", 0x00FFFF},   {"fuchsia", 0xFF00FF},
        {"maroon", 0x800000}, {"navy", 0x000080},   {"olive", 0x808000},   {"teal", 0x008080},
    };
    for (const auto &[name, rgb] : basic)
        if (name == text)
            return Colour::rgb(rgb);
    if (!text.starts_with('#') || text.size() > 5)
        return Colour::parse(text);
    std::string doubled = "#";
    for (const char digit : text.substr(1))
        doubled.append(2, digit);
    return Colour::parse(doubled);
}

std::optional<Markup::Size> readSize(std::string_view text) {
    const bool inParts = text.ends_with('%');
    const auto number = convert::parseNumber(text.substr(0, text.size() - inParts));
    if (!number || !(std::abs(*number) <= 10'000))
        return std::nullopt;
    const float own = text.starts_with('+') || text.starts_with('-') ? 1 : 0;
    return inParts ? Markup::Size{own + float(*number) / 100, 0} : Markup::Size{own, float(*number)};
}

// Broken bytes become the sign for what can't be read.
void append(std::string_view utf8, std::u16string &text) {
    const auto *const bytes = reinterpret_cast<const std::uint8_t *>(utf8.data());
    const std::int32_t size = std::int32_t(utf8.size());
    for (std::int32_t at = 0; at < size;) {
        UChar32 character;
        U8_NEXT_OR_FFFD(bytes, at, size, character);
        if (U_IS_BMP(character)) {
            text += char16_t(character);
        } else {
            text += char16_t(U16_LEAD(character));
            text += char16_t(U16_TRAIL(character));
        }
    }
}

// "\n" and its like, written as two characters; 0 for any other pair.
char escaped(char letter) {
    switch (letter) {
    case 'n':
        return '\n';
    case 'r':
        return '\r';
    case 't':
        return '\t';
    case '\\':
        return '\\';
    default:
        return 0;
    }
}

} // namespace

void Markup::read(std::string_view source, bool tags, bool escapes) {
    text.clear();
    names.clear();
    _open.clear();
    spans.assign(1, Span());

    const char *const special = tags && escapes ? "<\\" : tags ? "<" : escapes ? "\\" : "";
    for (std::size_t at = 0; at < source.size();) {
        const std::size_t next = std::min(source.find_first_of(special, at), source.size());
        append(source.substr(at, next - at), text);
        at = next;
        if (at == source.size())
            break;
        if (source[at] == '\\') {
            const char meant = at + 1 < source.size() ? escaped(source[at + 1]) : char(0);
            text += char16_t(meant ? meant : '\\');
            at += meant ? 2 : 1;
            continue;
        }
        if (source.substr(at + 1).starts_with(joiner)) {
            text += u'<';
            at += 1 + joiner.size();
            continue;
        }
        const std::size_t end = source.substr(at, longestTag).find('>');
        if (end != std::string_view::npos && readTag(source.substr(at + 1, end - 1))) {
            at += end + 1;
        } else {
            text += u'<';
            ++at;
        }
    }
}

std::string Markup::literal(std::string_view text) {
    std::string literal;
    for (const char byte : text) {
        literal += byte;
        if (byte == '<')
            literal += joiner;
    }
    return literal;
}

bool Markup::readTag(std::string_view tag) {
    if (tag.starts_with('/'))
        return close(tag.substr(1));
    if (tag == "br") {
        text += u'\n';
        return true;
    }

    const std::size_t nameEnd = std::min(tag.find_first_of("= "), tag.size());
    const std::string_view name = tag.substr(0, nameEnd);
    const std::string_view value = nameEnd < tag.size() ? tag.substr(nameEnd + 1) : std::string_view();
    Span style = spans.back();
    if (tag == "b") {
        style.bold = true;
    } else if (tag == "i") {
        style.italic = true;
    } else if (tag == "u") {
        style.underlined = true;
    } else if (name == "color") {
        style.colour = readColour(withoutQuotes(value));
        if (!style.colour)
            return false;
    } else if (name == "size") {
        const auto size = readSize(withoutQuotes(value));
        if (!size)
            return false;
        style.size = *size;
    } else if (name == "link" && !value.empty()) {
        style.link = keep(withoutQuotes(value));
    } else if (name == "sprite" && value.starts_with("name=")) {
        const Span before = style;
        style.sprite = keep(withoutQuotes(value.substr(5)));
        begin(style);
        text += spriteMark;
        begin(before);
        return true;
    } else {
        return false;
    }
    open(name, style);
    return true;
}

void Markup::open(std::string_view name, const Span &style) {
    _open.push_back({name, spans.back()});
    begin(style);
}

// Ends the innermost tag of that name. Tags that were opened inside it and are still open go on.
bool Markup::close(std::string_view name) {
    const auto found = std::find_if(_open.rbegin(), _open.rend(), [&](const Open &open) { return open.name == name; });
    if (found == _open.rend())
        return name == "color" || name == "size" || name == "link" || name == "b" || name == "i" || name == "u";
    const auto restore = [&](Span &style) {
        const Span &before = found->before;
        if (name == "color")
            style.colour = before.colour;
        else if (name == "size")
            style.size = before.size;
        else if (name == "link")
            style.link = before.link;
        else if (name == "b")
            style.bold = before.bold;
        else if (name == "i")
            style.italic = before.italic;
        else
            style.underlined = before.underlined;
    };
    Span style = spans.back();
    restore(style);
    for (auto inner = _open.rbegin(); inner != found; ++inner)
        restore(inner->before);
    _open.erase(std::next(found).base());
    begin(style);
    return true;
}

void Markup::begin(Span style) {
    style.start = std::uint32_t(text.size());
    if (spans.back().start == style.start)
        spans.back() = style;
    else
        spans.push_back(style);
}

int Markup::keep(std::string_view name) {
    names.emplace_back(name);
    return int(names.size()) - 1;
}

} // namespace engine
