#include "gameserver/rules/PlainText.h"

#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"
#include "gameserver/Limits.h"

#include <algorithm>

std::string gameserver::plainText(std::string_view text) {
    std::string plain(engine::unicode::cut(engine::unicode::clean(text), limits::lineLength));
    std::erase(plain, '<');
    return letterText(plain);
}

std::string gameserver::letterText(std::string_view text) {
    // These would turn round the sentence in which the text stands.
    static const engine::Pattern directions(R"([\x{202A}-\x{202E}\x{2066}-\x{2069}])");
    // More than two accents on a letter would reach into the lines around. Some scripts have three marks of their own.
    static const engine::Pattern towers(
        R"(((?:\p{Inherited}\p{Cf}*){2}|(?:[\p{Mn}\p{Me}]\p{Cf}*){3})(?:[\p{Mn}\p{Me}]\p{Cf}*)+)");
    const std::string plain = towers.replaceAll(
        directions.replaceAll(std::string(engine::unicode::cut(engine::unicode::clean(text), limits::lineLength)), ""),
        "$1");
    // Behind an invisible sign it is no JSON object, whatever is joined to it.
    return beginsWith(plain, "{") ? "\u2060" + plain : plain;
}

bool gameserver::beginsWith(std::string_view text, std::string_view signs) {
    const std::size_t first = text.find_first_not_of(" \t\r\n");
    return first != text.npos && signs.find(text[first]) != signs.npos;
}

std::string gameserver::oneLine(std::string_view text, std::size_t longest) {
    std::string line(engine::unicode::cut(engine::unicode::clean(text), longest));
    std::ranges::replace_if(
        line, [](unsigned char character) { return character < ' '; }, ' ');
    return line;
}
