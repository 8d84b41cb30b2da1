/*
 * Chooses the player's language and finds texts in it. Constructing the loader settles on a code,
 * by way of the server if the player's own can't be used, and ends in `load`, which switches the
 * number marks, remembers the code for the next start and fetches the bundles. Lookups take one of
 * two paths: `GetLocalized` with a key reads only the table "localizations", while labels and
 * fixed texts go through `wordsOf`, which also knows the words shipped with the program. Until
 * `load` has run, `guessedCode` may stand in for the player's language.
 */
#include "data/tables/LocalizationLoader.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeDataLoader.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/object/Callbacks.h"
#include "engine/text/Translations.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "engine/value/NumberMarks.h"
#include "server/bundles/AssetBundleLoader.h"
#include "server/commands/catalogue/SessionCommands.h"
#include "ui/text/Localization.h"

#include <unordered_map>

using namespace engine;

namespace {

// An id in the table "languages", not a code.
constexpr int fallbackLanguage = 1;
constexpr const char *lastLanguage = "language"; // among the preferences

Static<bool> isChosen;
Static<Event<int>> onLanguageChanged;

// --- Texts ---

// All texts by key, each translated when it is asked for. Kept until a table changes.
struct LocalizationMap {
    unsigned version = 0;
    std::unordered_map<std::string, TypeTable::Row> byKey;
};
Static<LocalizationMap> localizationMap;

std::optional<std::string> findText(std::string_view key) {
    LocalizationMap &map = *localizationMap;
    // Any change of the tables makes the whole map stale, as it holds rows of the old ones. Of two
    // rows with the same key, the later one wins.
    if (map.version != TypeSelect::version()) {
        map = {TypeSelect::version(), {}};
        if (const auto table = TypeSelect::Select("localizations"))
            for (const auto &row : *table)
                map.byKey.insert_or_assign(convert::toText((*row)["key"]), row);
    }
    const auto found = map.byKey.find(std::string(key));
    return found == map.byKey.end() ? std::nullopt : std::optional(found->second->getString("translations"));
}

// --- Languages ---

std::string playersCode() {
    const auto me = Game::PreferredMe();
    return me ? convert::toText(me->val("lang")) : std::string();
}

std::string codeOf(const TypeRow &language) {
    return convert::toText(language["code"]);
}

TypeTable::Row languageWith(std::string_view code) {
    if (const auto languages = TypeSelect::Select("languages"))
        for (const auto &language : *languages)
            if (codeOf(*language) == code)
                return language;
    return nullptr;
}

bool isDeveloper() {
    const auto me = Game::PreferredMe();
    return me && me->getInt("dev") == 1;
}

// Takes the result of a lookup as it is: a language that wasn't found can't be used. Developers
// may also use inactive ones.
bool mayUse(const TypeTable::Row &language) {
    return language && (language->getInt("active") != 0 || isDeveloper());
}

// The setting counts as 1 when it is absent, so English goes the usual way unless it is explicitly
// 0.
bool staysEnglish() {
    return playersCode() == "en" && Helpers::settingInt("localize_english", 1) == 0;
}

// "1,234.5" in English.
convert::NumberMarks marksOf(const std::string &code) {
    const std::string *sample = Localization::shippedText("Source.NUMBER_SAMPLE", code);
    // The marks are read by place: "1.234,5" gives '.' for groups and ',' for the point. A
    // separator of several bytes makes the sample longer than 7, and the default marks apply, as
    // they do without a sample.
    return sample && sample->size() == 7 ? convert::NumberMarks{.group = (*sample)[1], .point = (*sample)[5]}
                                         : convert::NumberMarks();
}

void load(const std::string &code, const std::function<void()> &callback) {
    *isChosen = true;
    // Set before `Translations::changed`, so that texts renewed by it already get the new marks.
    // The same call is handed to the bundle loader, ahead of the callback, for what the bundles
    // bring.
    convert::numberMarks() = marksOf(code);
    Preferences::set(lastLanguage, code);
    Translations::changed();
    AssetBundleLoader::LoadForLanguage(code, inTurn(Translations::changed, callback));
}

// --- Texts that name their key ---

// While the game starts and doesn't know its player's language yet: that of the last start, or else the device's.
std::string guessedCode() {
    // Empty means that no guess is needed: a language was loaded, or the player's code has a row
    // in the table.
    if (*isChosen || languageWith(playersCode()))
        return {};
    return Preferences::text(lastLanguage, LocalizationLoader::LanguageMap(Device::language()));
}

std::string codeToShow() {
    const std::string guessed = guessedCode();
    return guessed.empty() ? LocalizationLoader::MyLanguageCode() : guessed;
}

std::optional<std::string> wordsOf(std::string_view authoredKey, const std::vector<Value> &values) {
    // Texts shown before the tables arrive must be renewed afterwards. The check keeps this to one
    // subscription, made at the first lookup.
    static Static<Subscription> onNewTables;
    if (!*onNewTables)
        *onNewTables = TypeDataLoader::OnTypeDataLoaded().add(nobody, Translations::changed);

    const std::string key = Localization::fullKey(authoredKey);
    // A guessed language goes before the table. English skips this step, since its shipped words
    // are the last resort below anyway.
    if (const std::string code = guessedCode(); code != "en")
        if (const std::string *guessed = Localization::shippedText(key, code))
            return Localization::Localize(*guessed, values);
    if (const auto text = findText(key))
        return Localization::Localize(*text, values);
    const std::string *english = Localization::shippedText(key);
    return english ? std::optional(Localization::Localize(*english, values)) : std::nullopt;
}
// The initialiser exists for its call: it makes `wordsOf` the source of texts while the program's
// globals are set up.
const bool isSource = (Translations::setSource(wordsOf), true);

} // namespace

LocalizationLoader::LocalizationLoader(std::function<void()> callback) {
    const auto languages = TypeSelect::Select("languages");
    const auto detected = TypeSelect::Select("languages", AutoDetectLanguage());
    // English needs no server here: there is no choice of languages, or the settings rule it out.
    if (staysEnglish() || !languages || languages->count() == 1 || Helpers::settingInt("localization") == 0)
        load("en", callback);
    else if (mayUse(languageWith(playersCode())) || !detected)
        load(MyLanguageCode(), callback);
    else
        ServerBase::LangSet(codeOf(*detected), [callback](const ServerRequest::Ref &) {
            // Both calls read the player's code again, since the server's answer may have changed
            // it.
            load(staysEnglish() ? "en" : MyLanguageCode(), callback);
        });
}

std::string LocalizationLoader::GetLocalized(std::string_view key, const std::vector<Value> &values) {
    return Localization::Localize(findText(key).value_or(""), values);
}

// The id only supplies the key; the text then comes from the map, as for any other key.
std::string LocalizationLoader::GetLocalized(int id, const std::vector<Value> &values) {
    const auto row = TypeSelect::Select("localizations", id);
    return row ? GetLocalized(row->getString("key"), values) : "";
}

std::string LocalizationLoader::GetLocalized(const Localization::FixedText &text, const std::vector<Value> &values) {
    // `Translations` asks `wordsOf`, which is why shipped words are found even without tables.
    return Translations::words(text.name, values);
}

Value LocalizationLoader::AsMarkup(std::string text) {
    return Value::of(Localization::Markup{std::move(text)});
}

// Gives the fallback's id even if the table has no such row; `MyLanguageCode` then says "en".
int LocalizationLoader::MyLanguage() {
    const auto language = languageWith(playersCode());
    return language ? language->id() : fallbackLanguage;
}

std::string LocalizationLoader::MyLanguageCode() {
    auto language = languageWith(playersCode());
    if (!language)
        language = TypeSelect::Select("languages", fallbackLanguage);
    return language ? codeOf(*language) : "en";
}

// On a German device "German" becomes "de" and then the id of that row, or 1 if the player may not
// use it. A system language without a code is treated as English.
int LocalizationLoader::AutoDetectLanguage() {
    const std::string_view code = LanguageMap(Device::language());
    const auto language = languageWith(code.empty() ? "en" : code);
    return mayUse(language) ? language->id() : fallbackLanguage;
}

bool LocalizationLoader::ValidLanguage(int id) {
    const auto language = TypeSelect::Select("languages", id);
    return language && (language->getInt("active") == 1 || isDeveloper());
}

void LocalizationLoader::ChangeLanguage(int id, std::function<void()> callback) {
    if (!ValidLanguage(id)) {
        if (callback)
            callback();
        return;
    }
    // `ValidLanguage` has shown that the row exists, so the result can be dereferenced.
    ServerBase::LangSet(codeOf(*TypeSelect::Select("languages", id)), [id, callback](const ServerRequest::Ref &) {
        // The loader is constructed for its effect alone: it chooses again from the player's data
        // and passes the callback on.
        guarded([&] { LocalizationLoader{callback}; });
        onLanguageChanged->raise(id);
    });
}

Event<int> &LocalizationLoader::OnLanguageChanged() {
    return *onLanguageChanged;
}

// Names must match exactly, capitals included. The codes are literals, so the returned view
// outlives the call.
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

std::optional<std::string> LocalizationLoader::translate(const Value &cell, Reader reader) {
    const std::string_view text = cell.text();
    // A cell may hold the entries as a map or as JSON text in braces; other cells are left to the
    // caller as they are.
    const bool mayBeLocalised = cell.isMap() || (text.starts_with('{') && text.ends_with('}'));
    if (!mayBeLocalised || Helpers::settingInt("parse_type_localizations") != 1)
        return {};
    const ValueMap entries = (cell.isMap() ? cell : json::decode(text)).map();
    // The preferred code goes in front of "en". With {"en": "Play", "de": "Spielen"}, a German
    // player gets "Spielen"; a French one finds no "fr" and gets "Play".
    std::vector<std::string> codes = {"en"};
    if (Helpers::settingInt("localize_type_localizations") == 1)
        codes.insert(codes.begin(),
                     reader == Reader::Player ? codeToShow() : std::string(LanguageMap(Device::language())));
    for (const std::string &code : codes) {
        const Value *entry = entries.find(code);
        // Tried before moving on to the next code, so "m_de" wins over "en" but loses to "de".
        // Readers by device skip it.
        if (!entry && reader == Reader::Player)
            entry = entries.find("m_" + code);
        if (entry)
            return convert::toText(*entry);
    }
    return {};
}
