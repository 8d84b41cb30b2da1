/*
 * Gathers the names that code and templates mention, and tells those read as numbers from those
 * read as text by the tokens around each quoted text. The constructor goes through all sources
 * once. The templates are read only when has() first misses a name in the code, and are then kept.
 * A name can land among both numbers and texts, and isNumber() then lets the text win.
 */
#include "tools/checker/SourceNames.h"

#include "engine/object/Resources.h"
#include "tools/checker/SourceFile.h"

#include <algorithm>
#include <array>
#include <pugixml.hpp>

using engine::Resources;

namespace {

// What stands so many words and signs from there; empty beyond the file's ends, and for a text.
std::string_view near(const SourceFile &file, std::size_t token, int steps) {
    // A step back from the start wraps round to a huge index, so one comparison covers both ends
    // of the file.
    const std::size_t place = token + std::size_t(steps);
    const std::vector<SourceFile::Token> &tokens = file.tokens();
    return place < tokens.size() && tokens[place].kind != SourceFile::Token::Text ? tokens[place].text : "";
}

// Who reads that text as the name of a column: `getInt` in `row->getInt("price")`, `integer` in
// `row["price"].integer()`, and `toText` in `toText(row["price"])`.
std::string_view readerOf(const SourceFile &file, std::size_t token) {
    // What is called on the result goes first: `toText(row["price"].integer())` reads a number,
    // though toText() stands around it.
    if (const std::string_view behind = near(file, token, 1); behind == "]" || behind == ")")
        if (near(file, token, 2) == ".")
            return near(file, token, 3);
    if (near(file, token, -1) == "[" && near(file, token, -3) == "(")
        return near(file, token, -4);
    if (near(file, token, -2) == "setting") // of the server's Command a number, of its Tables anything
        return near(file, token, -4) == "command" ? "settingInt" : "";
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

// The words of all attributes and texts.
void readTemplate(const pugi::xml_node &element, std::set<std::string, std::less<>> &names) {
    for (const pugi::xml_attribute &attribute : element.attributes())
        addWords(attribute.value(), names);
    for (const pugi::xml_node &child : element.children())
        if (child.type() == pugi::node_element)
            readTemplate(child, names);
        else
            addWords(child.value(), names);
}

} // namespace

void addWords(std::string_view text, std::set<std::string, std::less<>> &words) {
    const auto isOfWord = [](char letter) { return std::isalnum(std::uint8_t(letter)) || letter == '_'; };
    // Each round stops at a separator or at the end, and the next begins behind it: "gift_id: 3"
    // gives `gift_id` and `3`.
    for (std::size_t begin = 0, end = 0; begin < text.size(); begin = end + 1) {
        for (end = begin; end < text.size() && isOfWord(text[end]);)
            ++end;
        if (end > begin)
            words.emplace(text.substr(begin, end - begin));
    }
}

SourceNames::SourceNames(const std::vector<SourceFile> &code) {
    for (const SourceFile &file : code) {
        readTexts(file);
        // From `ForcedLevels = 12` this keeps "12" under ForcedLevels, spelled as in the source.
        for (std::size_t i = 0; file.path().ends_with("/SettingId.h") && i < file.tokens().size(); ++i)
            if (near(file, i, 1) == "=")
                _settingIds.emplace(file.tokens()[i].text, near(file, i, 2));
    }
}

void SourceNames::readTexts(const SourceFile &file) {
    constexpr std::array numbers{"getInt", "getInt64", "getFloat",   "getDouble",
                                 "number", "integer",  "settingInt", "settingFloat"};
    // These readers do not settle the kind, so a name read only by them lands in neither set.
    constexpr std::array either{"getBool", "getMML", "settingBool", "settingMML"};
    for (std::size_t i = 0; i < file.tokens().size(); ++i) {
        const SourceFile::Token &token = file.tokens()[i];
        if (token.kind != SourceFile::Token::Text)
            continue;
        // Here the whole text is one name, while addWords() takes the texts of templates apart.
        _names.emplace(token.text);
        const std::string_view reader = readerOf(file, i);
        if (std::ranges::count(numbers, reader))
            _numbers.emplace(token.text);
        else if (reader == "text" || reader == "toText" ||
                 ((reader.starts_with("get") || reader.starts_with("setting")) && !std::ranges::count(either, reader)))
            _texts.emplace(token.text);
    }
}

bool SourceNames::has(std::string_view name) const {
    if (_names.contains(name))
        return true;
    // A const method that fills a cache: the first miss pays for reading all templates. The set is
    // made before the loop, so they are read once even if they hold nothing. A file that does not
    // parse is skipped without a complaint.
    if (!_templates) {
        _templates.emplace();
        for (const char *folder : {"templates", "tutorials", "bundles"})
            for (const std::string &path : Resources::filesBelow(folder))
                if (pugi::xml_document file; path.ends_with(".xml") && file.load_file(Resources::file(path).c_str()))
                    readTemplate(file, *_templates);
    }
    return _templates->contains(name);
}

std::string_view SourceNames::idOfSetting(std::string_view setting) const {
    // "forced_levels" is looked up as ForcedLevels, so only a constant spelled that way is found.
    // The result is a view into the map and must not outlive this object.
    const auto found = _settingIds.find(inCamelCase(setting));
    return found == _settingIds.end() ? std::string_view() : found->second;
}
