#pragma once

#include "data/TypeTable.h"

// All game tables by name.
class TypeSelect {
public:
    static std::shared_ptr<TypeTable> Select(std::string_view table); // none when there is no such table
    static std::shared_ptr<TypeRow> Select(std::string_view table, const engine::Value &id);
    static bool Exists(std::string_view table);

    static void registerTable(const std::shared_ptr<TypeTable> &table);
    static void append(const std::string &table, const engine::ValueMap &data);
    static bool loaded(); // since the first table came
    static std::vector<std::string> tableList();
    // Grows whenever a table comes, goes or changes: for those who keep an index of one.
    static unsigned version();

    // Cells replaced for the player's test groups.
    static void SetOverrides(const engine::Value &overrides);
    static void SetMultiOverrides(const engine::ValueList &overrides);
    static void loadTranslations(const engine::ValueMap &texts);
};
