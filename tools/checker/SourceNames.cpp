#include "tools/checker/SourceNames.h"

#include "engine/device/MappedFile.h"
#include "engine/object/Resources.h"
#include "tools/checker/SourceFile.h"

#include <algorithm>
#include <array>

using engine::MappedFile;
using engine::Resources;

namespace {

// What stands so many words and signs from there; empty beyond the file's ends, and for a text.
std::string_view near(const SourceFile &file, std::size_t token, int steps) {
    const std::size_t place = token + std::size_t(steps);
    const std::vector<SourceFile::Token> &tokens = file.tokens();
    return place < tokens.size() && tokens[place].kind != SourceFile::Token::Text ? tokens[place].text : "";
}

// Who reads that text as the name of a column: `getInt` in `row->getInt("price")`, `integer` in
// `row["price"].integer()`, and `toText` in `toText(row["price"])`.
std::string_view readerOf(const SourceFile &file, std::size_t token) {
    if (const std::string_view behind = near(file, token, 1); behind == "]" || behind == ")")
        if (near(file, token, 2) == ".")
            return near(file, token, 3);
    if (near(file, token, -1) == "[" && near(file, token, -3) == "(")
        return near(file, token, -4);
    return near(file, token, -1) == "(" ? near(file, token, -2) : "";
}

// "forced_levels" as ForcedLevels.
std::string inCamelCase(std::string_view name) {
    std::string camel;
    for (std::size_t i = 0; i < name.size(); ++i)
        if (name[i] != '_')
            camel += i == 0 || name[i - 1] == '_' ? char(std::toupper(static_cast<unsigned char>(name[i]))) : name[i];
    return camel;
}

bool isOfWord(char letter) {
    return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_';
}

// The words of all attributes.
void readTemplate(std::string_view xml, std::set<std::string, std::less<>> &names) {
    for (std::size_t at = 0; (at = xml.find_first_of("<'\"", at)) != xml.npos; ++at) {
        if (xml[at] == '<') {
            at = xml.substr(at).starts_with("<!--") ? std::min(xml.find("-->", at), xml.size()) : at;
            continue;
        }
        const std::size_t end = std::min(xml.find(xml[at], at + 1), xml.size());
        for (std::string_view value = xml.substr(at + 1, end - at - 1); !value.empty();) {
            const auto length = std::size_t(std::ranges::find_if_not(value, isOfWord) - value.begin());
            names.emplace(value.substr(0, length));
            value.remove_prefix(std::min(length + 1, value.size()));
        }
        at = end;
    }
}

} // namespace

SourceNames::SourceNames(const std::vector<SourceFile> &code) {
    for (const SourceFile &file : code) {
        readTexts(file);
        for (std::size_t i = 0; file.path().ends_with("/SettingId.h") && i < file.tokens().size(); ++i)
            if (near(file, i, 1) == "=")
                _settingIds.emplace(file.tokens()[i].text);
    }
}

void SourceNames::readTexts(const SourceFile &file) {
    constexpr std::array numbers{"getInt", "getInt64", "getFloat", "getDouble", "number", "integer"};
    constexpr std::array either{"getBool", "getMML"};
    for (std::size_t i = 0; i < file.tokens().size(); ++i) {
        const SourceFile::Token &token = file.tokens()[i];
        if (token.kind != SourceFile::Token::Text)
            continue;
        _names.emplace(token.text);
        const std::string_view reader = readerOf(file, i);
        if (std::ranges::count(numbers, reader))
            _numbers.emplace(token.text);
        else if (reader == "text" || reader == "toText" ||
                 (reader.starts_with("get") && !std::ranges::count(either, reader)))
            _texts.emplace(token.text);
    }
}

bool SourceNames::has(std::string_view name) const {
    if (_names.contains(name))
        return true;
    if (!_templates) {
        _templates.emplace();
        for (const char *folder : {"templates", "tutorials", "bundles"})
            for (const std::string &path : Resources::filesBelow(folder))
                if (path.ends_with(".xml"))
                    readTemplate(MappedFile(Resources::file(path)).content(), *_templates);
    }
    return _templates->contains(name);
}

bool SourceNames::isNumbered(std::string_view setting) const {
    return _settingIds.contains(inCamelCase(setting));
}
