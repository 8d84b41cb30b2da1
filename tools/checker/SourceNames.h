#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class SourceFile;

// Adds all that letters, digits and "_" spell in a text.
void addWords(std::string_view text, std::set<std::string, std::less<>> &words);

// What the game's code and its templates call by name: each text between quotes there. The columns of game tables, and
// much that stands in them, are read by such names, so a name that nothing calls does nothing.
class SourceNames {
public:
    explicit SourceNames(const std::vector<SourceFile> &code);

    bool has(std::string_view name) const;
    // Whether the code reads a column or a setting of that name, and wherever it does as a number or as markup.
    bool isNumber(std::string_view name) const { return _numbers.contains(name) && !_texts.contains(name); }
    // The id by which a setting of that name is read; empty when it is read by its name. See SettingId.h.
    std::string_view idOfSetting(std::string_view setting) const;

private:
    void readTexts(const SourceFile &file);

    using Names = std::set<std::string, std::less<>>;
    Names _names, _numbers, _texts;
    std::map<std::string, std::string, std::less<>> _settingIds; // by the names of the constants
    mutable std::optional<Names> _templates;                     // read when the code lacks a name
};
