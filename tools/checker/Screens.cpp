/*
 * Loads each template and examines the texts on it, for keys that have no shipped text and for
 * words written out where a key belongs. Problems are gathered first and logged at the end,
 * because only then is it clear whether one that shows in a template was also found in the file
 * where it is written. The source of translations is replaced before the first load and isn't put
 * back here.
 */
#include "tools/checker/Screens.h"

#include "engine/device/MappedFile.h"
#include "engine/object/Resources.h"
#include "engine/object/Template.h"
#include "engine/text/Text.h"
#include "engine/text/Translations.h"
#include "ui/text/Localization.h"

#include <regex>

using namespace engine;

namespace {

// A mistake in a template shows again in all that use it. It is told once, for the file in which it is written.
class Findings {
public:
    // written is looked for in the template's own file. If it is there, the line is one more than
    // the line breaks before it: two breaks give ":3". If not, it came from elsewhere, and only
    // the first such file is kept for each problem.
    void add(const std::string &path, const std::string &written, const std::string &problem) {
        const std::string file = Resources::file("templates/" + path + ".xml");
        const MappedFile xml(file);
        const std::size_t at = xml.content().find(written);
        if (at == std::string_view::npos)
            _inherited.try_emplace(problem, file);
        else
            _own.emplace(problem,
                         file + ":" + std::to_string(1 + std::ranges::count(xml.content().substr(0, at), '\n')));
    }

    void tell() const {
        // The same problem may be written in several files, and each is told. An inherited one is
        // told only if no file was found that has it.
        for (const auto &[problem, place] : _own)
            log::error(place + ": " + problem);
        for (const auto &[problem, place] : _inherited)
            if (!_own.contains(problem))
                log::error(place + ": " + problem);
    }

private:
    std::multimap<std::string, std::string> _own; // places by problem
    std::map<std::string, std::string> _inherited;
};

bool hasWords(const std::string &text) {
    // Tags become spaces so that letters on both sides of one don't join into a word. "OK" has
    // words, "x10" and "5 / 10" have none.
    static const std::regex tag("<[^>]*>"), word("[A-Za-z]{2}");
    return std::regex_search(std::regex_replace(text, tag, " "), word);
}

void checkKey(const std::string &path, const std::string &key, Findings &findings) {
    if (!Localization::shippedText(Localization::fullKey(key)))
        findings.add(path, "@" + key,
                     "no file of gameserver/tables/localizations has the key " + Localization::fullKey(key));
}

void checkText(const std::string &path, const Text &text, Findings &findings) {
    // A text with a key is judged by the key alone. For the others, the closing quote is part of
    // what is searched, so "Play" isn't found at the start of "Playing".
    if (!text.key().empty())
        checkKey(path, text.key(), findings);
    else if (!path.starts_with("dev/") && hasWords(text.text()))
        findings.add(path, text.text() + "\"", "\"" + text.text() + "\" can't be translated; write \"@KEY\"");
}

} // namespace

void checkScreens() {
    // Missing keys are told here, with their place, and not once more while the templates load.
    Translations::setSource(
        [](std::string_view, const std::vector<Value> &) { return std::optional<std::string>(""); });
    Findings findings;
    for (const std::string &path : Resources::paths(ClassInfo::of<Template>())) {
        const Ref<Template> screen = Resources::load<Template>(path);
        if (!screen || !screen->prototype())
            continue;
        for (const Ref<Text> &text : screen->prototype()->componentsBelow<Text>(true))
            checkText(path, *text, findings);
    }
    findings.tell();
}
