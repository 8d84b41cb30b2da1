#pragma once

#include "engine/value/Value.h"
#include "tools/checker/SourceFile.h"

#include <map>
#include <set>

// The names under which the game keeps its data: tables, their columns, row sets, and the keys that the sources fill.
// Sources and templates use them as plain text, and a misspelt one reads as nothing.
class DataNames {
public:
    using Names = std::set<std::string, std::less<>>;

    explicit DataNames(const std::vector<SourceFile> &sources);

    // Whether anything can have a value under that key: a column, or whatever the sources name.
    bool isFilled(std::string_view key) const;
    // Whether an object of the scene can have that name: one of a template, a card of a level, or what the sources
    // make.
    bool isObject(std::string_view name) const;
    const Names &columns() const { return _columns; } // of all tables and of what the game server keeps
    const Names &rowSets() const { return _rowSets; }
    const Names &settings() const { return _settings; }
    const Names &tables() const { return _tables; }
    // Null for a table that has no rows.
    const Names *columnsOf(std::string_view table) const;

    // The name that was probably meant: one letter is wrong, missing or too many, or two have changed places. Empty
    // when none is as close.
    static std::string_view closest(std::string_view name, const Names &names);
    // The same for a name of a table, which may also lack its plural.
    static std::string_view closestTable(std::string_view name, const Names &tables);

private:
    void readTables();
    void readTemplates();
    static engine::Value readJson(const std::string &path);
    void enterKeys(const engine::Value &value);

    Names _tables, _columns, _rowSets, _settings;
    std::map<std::string, Names, std::less<>> _columnsByTable;
    Names _objects; // of templates, and cards of levels
    Names _texts;   // all that stands between quotes in the game's sources
};
