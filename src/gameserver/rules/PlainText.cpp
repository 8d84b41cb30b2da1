#include "gameserver/rules/PlainText.h"

#include "engine/value/Pattern.h"
#include "engine/value/Unicode.h"
#include "gameserver/Limits.h"

namespace {

// More marks on one letter would reach into the lines around. Accents, and the signs of Thai and Lao, stand on one
// another; Burmese words set up to four marks round a letter, those of other scripts three.
engine::Pattern tooManyMarks() {
    const auto marks = [](std::string_view kind, std::string_view count) {
        return R"((?:(?=[\p{Mn}\p{Me}]))" + std::string(kind) + R"(\p{Cf}*))" + std::string(count);
    };
    constexpr auto stacked = R"([\p{Thai}\p{Lao}\x{300}-\x{36F}\x{1AB0}-\x{1AFF}\x{1DC0}-\x{1DFF}\x{20D0}-\x{20FF}])";
    return engine::Pattern("(" + marks(stacked, "{2}") + "|" + marks(R"(\p{Myanmar})", "{4}") + "|" +
                           marks(R"(\P{Myanmar})", "{3}") + ")" + marks(".", "+"));
}

} // namespace

std::string gameserver::plainText(std::string_view text) {
    std::string plain(engine::unicode::cut(engine::unicode::clean(text), limits::lineLength));
    std::erase(plain, '<');
    return letterText(plain);
}

std::string gameserver::letterText(std::string_view text) {
    // These would turn round the sentence in which the text stands.
    static const engine::Pattern directions(R"([\x{202A}-\x{202E}\x{2066}-\x{2069}])");
    static const engine::Pattern towers = tooManyMarks();
    const std::string plain = towers.replaceAll(
        directions.replaceAll(std::string(engine::unicode::cut(engine::unicode::clean(text), limits::lineLength)), ""),
        "$1");
    // Behind an invisible sign it is no JSON object, whatever is joined to it.
    const std::size_t first = plain.find_first_not_of(" \t\r\n");
    return first != plain.npos && plain[first] == '{' ? "\u2060" + plain : plain;
}

std::string gameserver::oneLine(std::string_view text, std::size_t longest) {
    const std::string clean = engine::unicode::clean(text);
    std::string line;
    for (const char byte : engine::unicode::cut(clean, longest)) {
        // Some terminals obey those from U+0080 to U+009F too, which are written with a byte more.
        const bool isHighControl = line.ends_with('\xC2') && std::uint8_t(byte) < 0xA0;
        if (isHighControl)
            line.pop_back();
        line += isHighControl || std::uint8_t(byte) < ' ' || byte == '\x7F' ? ' ' : byte;
    }
    return line;
}
