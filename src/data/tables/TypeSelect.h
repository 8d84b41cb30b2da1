#pragma once

#include "data/tables/TypeTable.h"

// All game tables by name.
class TypeSelect {
public:
    // All its operations are static too.
    static TypeSelect Singleton() { return {}; }

    static std::shared_ptr<TypeTable> Select(std::string_view table); // none when there is no such table
    // A decimal id is rounded, halves to even; a text is read as a whole number.
    static std::shared_ptr<TypeRow> Select(std::string_view table, const engine::Value &id);
    static bool Exists(std::string_view table);

    // Replaces a table of the same name.
    static void registerTable(const std::shared_ptr<TypeTable> &table);
    // Adds and replaces rows, in a new table when there is none. Dropped before the first table came.
    static void append(const std::string &table, const engine::ValueMap &data);
    static bool loaded(); // since the first table came
    // The tables and their names, in the order of their first coming.
    static const std::vector<std::shared_ptr<TypeTable>> &raw();
    static std::vector<std::string> tableList();
    // Grows whenever a table comes, goes or changes: for those who keep an index of one.
    static unsigned version();

    // Cells replaced for the player's test groups, by table, row key and column. One set takes the place of the one
    // before; of several sets at once, the first that names a table has it, and they stay.
    static void SetOverrides(const engine::Value &overrides);
    static void SetMultiOverrides(const engine::ValueList &overrides);
    // Texts by "table.row.column".
    static void loadTranslations(const engine::ValueMap &texts);

private:
    friend class TypeTable;

    static void changed();
};
