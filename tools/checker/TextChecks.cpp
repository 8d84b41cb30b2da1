/*
 * Finds texts that can't be translated and inline sprites that can't be shown, in the components
 * of templates and in the server's table files. Both kinds of source share spriteProblems, which
 * reads a text as markup and returns its problems. The callers add the place: a component's field,
 * or a file and line.
 */
#include "engine/device/MappedFile.h"
#include "engine/object/Resources.h"
#include "engine/text/Text.h"
#include "engine/text/TextSprites.h"
#include "engine/value/Pattern.h"
#include "tools/checker/Checks.h"
#include "ui/text/Localization.h"

#include <sstream>

using namespace engine;

namespace {

bool hasWords(const std::string &text) {
    // Tags become spaces, so their names don't count and letters on either side of one don't join.
    // "100 %" or a single "x" is no word, as it takes two letters in a row.
    static const engine::Pattern tag("<[^>]*>"), word("[A-Za-z]{2}");
    return word.matches(tag.replaceAll(text, " "));
}

// A name with braces is only known when the game fills it in.
std::vector<std::string> spriteProblems(std::string_view text) {
    std::vector<std::string> problems;
    if (text.find("<sprite") == std::string_view::npos)
        return problems;
    Markup markup;
    markup.read(text, true, false);
    // Reading the markup takes out the sprite tags it understands. One that is still in the plain
    // text was written in a form it doesn't accept.
    if (markup.text.find(u"<sprite") != std::u16string::npos)
        problems.push_back("an inline sprite is written as <sprite name=\"coin\">");
    for (const Markup::Span &span : markup.spans) {
        // A negative index means that the span has no sprite, so names must not be asked for it.
        const std::string name = span.sprite < 0 ? "" : markup.names[std::size_t(span.sprite)];
        if (span.sprite >= 0 && name.find('{') == std::string::npos && !TextSprites::named(name))
            problems.push_back("there is no inline sprite " + name + " in sprites/" + std::string(TextSprites::sheet));
    }
    return problems;
}

} // namespace

void checkTextKey(const AuthoredComponent &authored) {
    const Text *text = castComponent<Text>(authored.component());
    if (!text)
        return;
    if (!text->key().empty()) {
        // A text with a key is judged by that key alone, and must be among the texts shipped with
        // the game.
        if (const std::string key = Localization::fullKey(text->key()); !Localization::shippedText(key))
            authored.complain("text", "no file of gameserver/tables/localizations has the key " + key);
    } else if (authored.templateFile().find("/templates/dev/") == std::string::npos && hasWords(text->text())) {
        // Plain text is only told when it has words and its template isn't below templates/dev.
        authored.complain("text", "\"" + text->text() + "\" can't be translated; write \"@KEY\"");
    }
}

void checkInlineSprites(const AuthoredComponent &authored) {
    forEachValue(authored.component(), [&](const std::string &field, const Value &value) {
        for (const std::string &problem : spriteProblems(value.text()))
            authored.complain(field, problem);
    });
}

void checkInlineSpritesOfTables() {
    for (const std::string &path : Resources::filesBelow("gameserver/tables")) {
        const std::string file = Resources::file(path);
        std::istringstream lines{std::string(MappedFile(file).content())};
        std::string line;
        // Reading line by line, counted from 1, gives the message a place that an editor can jump
        // to.
        for (int number = 1; std::getline(lines, line); ++number)
            for (const std::string &problem : spriteProblems(line))
                log::error(file + ":" + std::to_string(number) + ": " + problem);
    }
}
