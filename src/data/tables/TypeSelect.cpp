/*
 * Keeps the process-wide list of tables and finds them by name. Names and tables are parallel
 * lists, so a name's index is also its table's index. Registering, appending and overriding all
 * raise the version, by which holders of an index notice that it is stale. Overrides and
 * translations both end in the tables' own setOverrides, which changes row objects in place.
 */
#include "data/tables/TypeSelect.h"

#include "data/rows/Reading.h"
#include "engine/base/Static.h"
#include "engine/value/ValueList.h"

#include <set>

using namespace engine;

namespace {

struct Registry {
    MapKeys names;
    std::vector<std::shared_ptr<TypeTable>> tables; // in the order of their names
    unsigned version = 0;
    ValueMap replaced; // by the last single set of overrides: cells by table, row key and column
};
Static<Registry> registry;

// What was there before.
ValueMap override(const ValueMap &tables) {
    // Tables that are not registered are skipped and do not appear in the result.
    ValueMap replaced;
    for (const auto &[name, rows] : tables)
        if (const auto table = TypeSelect::Select(name))
            replaced.set(name, table->setOverrides(rows.map()));
    return replaced;
}

} // namespace

std::shared_ptr<TypeTable> TypeSelect::Select(std::string_view table) {
    const std::size_t place = registry->names.find(table);
    return place == MapKeys::none ? nullptr : registry->tables[place];
}

std::shared_ptr<TypeRow> TypeSelect::Select(std::string_view table, const Value &id) {
    const auto rows = Select(table);
    // The id becomes a decimal key, so 7 finds the row keyed "7" but not one keyed "07".
    return rows ? rows->row(reading::integer(id)) : nullptr;
}

bool TypeSelect::Exists(std::string_view table) {
    return registry->names.find(table) != MapKeys::none;
}

void TypeSelect::registerTable(const std::shared_ptr<TypeTable> &table) {
    const std::size_t place = registry->names.find(table->name());
    if (place == MapKeys::none) {
        registry->names.add(table->name());
        registry->tables.push_back(table);
    } else {
        // The new table takes over the old one's index, which keeps both lists aligned. Whoever
        // still holds the old pointer keeps the old table and its rows.
        registry->tables[place] = table;
    }
    changed();
}

void TypeSelect::append(const std::string &name, const ValueMap &data) {
    if (!loaded())
        return;
    if (const auto table = Select(name))
        table->append(data);
    else
        registerTable(std::make_shared<TypeTable>(name, data));
}

bool TypeSelect::loaded() {
    return !registry->tables.empty();
}

const std::vector<std::shared_ptr<TypeTable>> &TypeSelect::raw() {
    // This is the live list: registering a new table while iterating over it can invalidate the
    // iterators.
    return registry->tables;
}

std::vector<std::string> TypeSelect::tableList() {
    std::vector<std::string> names;
    for (const auto &table : registry->tables)
        names.push_back(table->name());
    return names;
}

unsigned TypeSelect::version() {
    return registry->version;
}

void TypeSelect::changed() {
    ++registry->version;
}

void TypeSelect::SetOverrides(const Value &overrides) {
    // Putting back must come first. With a price of 10 overridden to 12 and now to 15, the 10
    // returns, then 15 is set and 10 is remembered again. The other way round, 12 would be
    // remembered and the 10 would undo the new 15.
    override(registry->replaced);
    registry->replaced = override(overrides.map());
}

void TypeSelect::SetMultiOverrides(const ValueList &overrides) {
    // Shared by all sets, so a table named in an earlier set is dropped whole from later ones,
    // even where they name other rows.
    std::set<std::string, std::less<>> done;
    for (const Value &set : overrides) {
        ValueMap tables;
        for (const auto &[name, rows] : set.map())
            if (done.emplace(name).second)
                tables.set(name, rows);
        override(tables);
    }
}

void TypeSelect::loadTranslations(const ValueMap &texts) {
    for (const auto &[key, text] : texts) {
        // A missing dot gives npos, and npos + 1 wraps to 0, which the check below catches. For
        // "items.12.name", row is 6 and column is 9, giving "items", "12" and "name". Anything
        // after a third dot is cut off.
        const std::size_t row = key.find('.') + 1;
        const std::size_t column = key.find('.', row) + 1;
        if (!row || !column)
            continue;
        const std::string_view name = key.substr(column, key.find('.', column) - column);
        const ValueMap cells{{name, text.isText() ? text : Value()}};
        override({{key.substr(0, row - 1), ValueMap{{key.substr(row, column - 1 - row), cells}}}});
    }
}
