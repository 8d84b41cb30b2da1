#include "gameserver/rules/PlainText.h"

#include "engine/value/Unicode.h"
#include "gameserver/Limits.h"

#include <algorithm>

std::string gameserver::plainText(std::string_view text) {
    std::string plain(engine::unicode::cut(engine::unicode::clean(text), limits::lineLength));
    std::erase(plain, '<');
    return plain;
}

std::string gameserver::oneLine(std::string_view text, std::size_t longest) {
    std::string line(engine::unicode::cut(engine::unicode::clean(text), longest));
    std::ranges::replace_if(
        line, [](unsigned char character) { return character < ' '; }, ' ');
    return line;
}
