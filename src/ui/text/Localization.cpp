/*
 * Reads the shipped localization tables into one map by language and key, and answers lookups from
 * it. `FixedText` goes through `fullKey` and `shippedText` to its English words. `Localize` is
 * separate: it fills the values into a format that the caller already has.
 */
#include "ui/text/Localization.h"

#include "core/values/Placeholders.h"
#include "engine/base/Static.h"
#include "engine/device/MappedFile.h"
#include "engine/object/Resources.h"
#include "engine/value/Convert.h"
#include "engine/value/TabSeparated.h"
#include "engine/value/Unicode.h"
#include "ui/text/RichTextExtensions.h"

#include <map>
#include <unordered_map>

using namespace engine;

namespace {

// By the language's code, then by key.
using Texts = std::map<std::string, std::unordered_map<std::string, std::string>, std::less<>>;

void readTexts(const std::string &file, Texts &texts) {
    const std::vector<tsv::Line> lines = tsv::read(MappedFile(file).content());
    if (lines.empty())
        return;
    const auto &columns = lines.front().cells;
    // Without a "key" column this is the number of columns, and the length check below then skips
    // each line that is no longer than the header.
    const std::size_t key = std::ranges::find(columns, "key") - columns.begin();
    for (std::size_t column = 0; column < columns.size(); ++column) {
        const auto name = tsv::split(columns[column], ".");
        if (name.empty() || name.front() != "translations")
            continue;
        // "translations.de" fills "de", and plain "translations" fills "en".
        auto &words = texts[std::string(name.size() > 1 ? name[1] : "en")];
        // Empty cells are left out, so that a lookup gives null and not an empty text. A key that
        // comes again replaces the earlier one.
        for (const tsv::Line &line : std::span(lines).subspan(1))
            if (std::max(key, column) < line.cells.size() && !line.cells[column].empty())
                words.insert_or_assign(line.cells[key], line.cells[column]);
    }
}

Static<Texts> shippedTexts([] {
    Texts texts;
    for (const std::string &path : Resources::filesBelow("gameserver/tables/localizations"))
        if (path.ends_with(".tsv"))
            readTexts(Resources::file(path), texts);
    return texts;
});

} // namespace

std::string_view Localization::FixedText::text() const {
    const std::string *english = shippedText(fullKey(name));
    return english ? *english : name;
}

std::string Localization::Localize(std::string_view format, const std::vector<Value> &values) {
    std::vector<Value> harmless = values;
    for (Value &value : harmless)
        if (const Markup *markup = value.as<Markup>())
            value = unicode::isolated(markup->text);
        else if (!value.isNumber())
            value = unicode::isolated(RichTextExtensions::Literal(convert::toText(value)));
    return fillPlaceholders(format, harmless).value_or(std::string(format));
}

std::string Localization::fullKey(std::string_view authoredKey) {
    // "YOU_GOT_2" has no small letter and gets the prefix; "Source.OKAY" has some and stays.
    const bool isComplete =
        std::ranges::any_of(authoredKey, [](char letter) { return letter >= 'a' && letter <= 'z'; });
    return (isComplete ? "" : "Source.") + std::string(authoredKey);
}

// The pointer leads into the map itself, so nothing is copied.
const std::string *Localization::shippedText(const std::string &key, std::string_view language) {
    const auto words = shippedTexts->find(language);
    if (words == shippedTexts->end())
        return nullptr;
    const auto found = words->second.find(key);
    return found == words->second.end() ? nullptr : &found->second;
}
