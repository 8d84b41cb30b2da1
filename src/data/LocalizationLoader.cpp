/*
 * Looks up the game's texts by key and picks the fitting language out of localised cells.
 * GetLocalized goes through currentTexts, which keeps an index of the localizations table and
 * rebuilds it when the tables' version or the language code differs. translate works on one cell
 * and doesn't touch that index. Both take the player's language from MyLanguageCode, while
 * LanguageMap turns language names into codes.
 */
#include "data/LocalizationLoader.h"

#include "core/Placeholders.h"
#include "core/Settings.h"
#include "data/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/device/Device.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"

#include <unordered_map>

using namespace engine;

namespace {

// currentTexts doesn't wait for this event: it compares the language at each lookup.
Static<Event<int>> onLanguageChanged;

// All texts by key. Kept until a table or the player's language changes.
struct Texts {
    unsigned version = 0;
    std::string language;
    std::unordered_map<std::string, std::string> byKey;
};
Static<Texts> texts;

// The reference is to the shared index, so a later call that refills it also changes what an
// earlier caller holds.
const Texts &currentTexts() {
    const std::string language = LocalizationLoader::MyLanguageCode();
    if (texts->version == TypeSelect::version() && texts->language == language)
        return *texts;
    *texts = {TypeSelect::version(), language, {}};
    // Without the table the index stays empty until the version moves on. Of rows with the same
    // key, the last one wins.
    if (const auto table = TypeSelect::Select("localizations"))
        for (const auto &row : *table)
            texts->byKey.insert_or_assign(row->getString("key"), row->getString("translations"));
    return *texts;
}

} // namespace

std::string LocalizationLoader::GetLocalized(std::string_view key, const std::vector<Value> &values) {
    const auto &known = currentTexts().byKey;
    const auto found = known.find(std::string(key));
    // An unknown key gives an empty text. When fillPlaceholders gives nothing, the text is
    // returned unfilled.
    return found == known.end() ? "" : fillPlaceholders(found->second, values).value_or(found->second);
}

Event<int> &LocalizationLoader::OnLanguageChanged() {
    return *onLanguageChanged;
}

std::string LocalizationLoader::MyLanguageCode() {
    const auto language = TypeSelect::Select("languages", 1);
    return language ? convert::toText(language->getRaw("code")) : "en";
}

// Names must match exactly, case included; others give an empty view. The views point at literals,
// so they stay valid after the call.
std::string_view LocalizationLoader::LanguageMap(std::string_view language) {
    static const std::map<std::string_view, std::string_view> codes = {
        {"Afrikaans", "af"},
        {"Arabic", "ar"},
        {"Basque", "eu"},
        {"Belarusian", "be"},
        {"Bulgarian", "bg"},
        {"Catalan", "ca"},
        {"Chinese", "zh"},
        {"Czech", "cs"},
        {"Danish", "da"},
        {"Dutch", "nl"},
        {"English", "en"},
        {"Estonian", "et"},
        {"Faroese", "fo"},
        {"Finnish", "fi"},
        {"French", "fr"},
        {"German", "de"},
        {"Greek", "el"},
        {"Hebrew", "he"},
        {"Hungarian", "hu"},
        {"Icelandic", "is"},
        {"Indonesian", "id"},
        {"Italian", "it"},
        {"Japanese", "ja"},
        {"Korean", "ko"},
        {"Latvian", "lv"},
        {"Lithuanian", "lt"},
        {"Norwegian", "no"},
        {"Polish", "pl"},
        {"Portuguese", "pt"},
        {"Romanian", "ro"},
        {"Russian", "ru"},
        {"SerboCroatian", "sr"},
        {"Slovak", "sk"},
        {"Slovenian", "sl"},
        {"Spanish", "es"},
        {"Swedish", "sv"},
        {"Thai", "th"},
        {"Turkish", "tr"},
        {"Ukrainian", "uk"},
        {"Vietnamese", "vi"},
        {"Unknown", "???"},
        {"ChineseSimplified", "zh"},
        {"ChineseTraditional", "zh"},
    };
    const auto code = codes.find(language);
    return code == codes.end() ? std::string_view() : code->second;
}

// Gives nothing when the cell doesn't look like a map, when the setting is off, or when none of
// the keys has an entry.
std::optional<std::string> LocalizationLoader::translate(const Value &cell) {
    const std::string_view text = cell.text();
    const bool mayBeLocalised = cell.isMap() || (text.starts_with('{') && text.ends_with('}'));
    if (!mayBeLocalised || Helpers::settingInt("parse_type_localizations") != 1)
        return {};
    const ValueMap entries = (cell.isMap() ? cell : json::decode(text)).map();
    std::vector<std::string> keys = {"en", "m_en"};
    // The device's language only decides whether the player's own is tried; the code itself comes
    // from MyLanguageCode. With "de" the order becomes de, m_de, en, m_en, and the first entry
    // found is taken.
    if (Helpers::settingInt("localize_type_localizations") == 1 && !LanguageMap(Device::language()).empty()) {
        const std::string mine = MyLanguageCode();
        keys.insert(keys.begin(), {mine, "m_" + mine});
    }
    for (const std::string &key : keys)
        if (const Value *entry = entries.find(key))
            return convert::toText(*entry);
    return {};
}
