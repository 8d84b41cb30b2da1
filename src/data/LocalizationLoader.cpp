#include "data/LocalizationLoader.h"

#include "core/Game.h"
#include "core/Settings.h"
#include "data/TypeSelect.h"
#include "data/User.h"
#include "engine/device/Device.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"

using namespace engine;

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
