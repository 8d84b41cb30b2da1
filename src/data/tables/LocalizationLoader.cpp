#include "data/tables/LocalizationLoader.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/values/Placeholders.h"
#include "data/player/User.h"
#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/device/Device.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"
#include "server/bundles/AssetBundleLoader.h"

#include <unordered_map>

using namespace engine;

namespace {

Static<Event<int>> onLanguageChanged;

// All texts by key. Kept until a table or the player's language changes.
struct Texts {
    unsigned version = 0;
    std::string language;
    std::unordered_map<std::string, std::string> byKey;
};
Static<Texts> texts;

const Texts &currentTexts() {
    const std::string language = LocalizationLoader::MyLanguageCode();
    if (texts->version == TypeSelect::version() && texts->language == language)
        return *texts;
    *texts = {TypeSelect::version(), language, {}};
    if (const auto table = TypeSelect::Select("localizations"))
        for (const auto &row : *table)
            texts->byKey.insert_or_assign(row->getString("key"), row->getString("translations"));
    return *texts;
}

} // namespace

LocalizationLoader::LocalizationLoader(std::function<void()> callback) {
    AssetBundleLoader::LoadForLanguage(MyLanguageCode(), std::move(callback));
}

std::string LocalizationLoader::GetLocalized(std::string_view key, const std::vector<Value> &values) {
    const auto &known = currentTexts().byKey;
    const auto found = known.find(std::string(key));
    return found == known.end() ? "" : fillPlaceholders(found->second, values).value_or(found->second);
}

Event<int> &LocalizationLoader::OnLanguageChanged() {
    return *onLanguageChanged;
}

std::string LocalizationLoader::MyLanguageCode() {
    const auto languages = TypeSelect::Select("languages");
    if (!languages)
        return "en";
    const auto me = Game::PreferredMe();
    const std::string mine = me ? convert::toText(me->val("lang")) : std::string();
    const auto isMine = [&](const TypeTable::Row &language) { return convert::toText((*language)["code"]) == mine; };
    if (std::any_of(languages->begin(), languages->end(), isMine))
        return mine;
    const auto usual = languages->row(1);
    return usual ? convert::toText((*usual)["code"]) : "en";
}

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
    const bool mayBeLocalised = cell.isMap() || (text.starts_with('{') && text.ends_with('}'));
    if (!mayBeLocalised || Helpers::settingInt("parse_type_localizations") != 1)
        return {};
    const ValueMap entries = (cell.isMap() ? cell : json::decode(text)).map();
    const std::string_view device = LanguageMap(Device::language());
    const bool isEnglish = device.empty() || Helpers::settingInt("localize_type_localizations") != 1;
    std::vector<std::string> codes = {"en"};
    if (!isEnglish)
        codes.insert(codes.begin(), reader == Reader::Player ? MyLanguageCode() : std::string(device));
    for (const std::string &code : codes) {
        const Value *entry = entries.find(code);
        if (!entry && reader == Reader::Player)
            entry = entries.find("m_" + code);
        if (entry)
            return convert::toText(*entry);
    }
    return {};
}
