#pragma once

#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeRow.h"
#include "engine/value/MapKeys.h"

// A table of static game data: levels, prices, texts, schedules. Rows by key, in the server's order. Filters give new
// tables that share the rows. A start loads many tables and reads few: rows become objects when the first is asked for.
class TypeTable : public std::enable_shared_from_this<TypeTable> {
public:
    using Row = std::shared_ptr<TypeRow>;

    // One condition of `whereOr`.
    struct Where {
        std::string column;
        std::string operation;
        engine::Value value; // a whole number, a decimal or a text: it decides how cells are compared
    };

    // The data, columns by row key, goes over to the table.
    TypeTable(std::string name, const engine::ValueMap &data, std::string hash = {});

    const std::string &name() const { return _name; }
    const std::string &hash() const { return _hash; } // empty once the server has changed the rows
    // As it came from the server, without what was replaced for test groups; empty for the result of a filter.
    const engine::ValueMap &data() const { return _data; }
    std::size_t count() const { return all().size(); }
    std::vector<Row> rows() const { return all(); } // a list of the caller's own, which outlives the table
    std::vector<Row>::const_iterator begin() const { return all().begin(); }
    std::vector<Row>::const_iterator end() const { return all().end(); }

    Row first() const { return all().empty() ? nullptr : all().front(); }
    Row last() const { return all().empty() ? nullptr : all().back(); }
    Row random() const;
    Row row(std::string_view key) const;
    Row row(int id) const;
    Row operator[](std::string_view key) const { return row(key); }
    Row operator[](int id) const { return row(id); }
    // The first row with these values in the columns that `Config::MarrowenTypeAlts` has for this table.
    Row alt(const engine::ValueList &values) const;
    bool containsRow(const Row &row) const;

    std::vector<std::string> listString(std::string_view column) const;
    float max(std::string_view column) const; // -9999 for an empty table
    // Values that differ by less than a thousandth count as equal and keep the table's order.
    std::vector<Row> sort(std::string_view column, bool desc = false) const;
    // Numbers are compared with "=", "!=", ">", ">=", "<" and "<="; texts are equal with "=" and different with
    // anything else.
    Filtered<TypeTable> where(std::string_view column, std::string_view operation, const engine::Value &value) const;
    Filtered<TypeTable> where(const Where &filter) const {
        return where(filter.column, filter.operation, filter.value);
    }
    // "In" and "NotIn" take a list of texts with "," between them.
    Filtered<TypeTable> where(std::string_view column, MarrowenRowSet::Operator operation,
                              std::string_view value) const;
    Filtered<TypeTable> whereIn(std::string_view column, const engine::ValueList &values) const;
    Filtered<TypeTable> whereNotIn(std::string_view column, const engine::ValueList &values) const;
    // What the first condition keeps, then what only the second keeps, and so on.
    Filtered<TypeTable> whereOr(const std::vector<Where> &conditions) const;
    // With the column as weight; none when all weights are 0.
    Row weightedRandom(std::string_view column) const;
    // The neighbours in sorted order, round the ends.
    Row next(const Row &current, std::string_view sortColumn) const;
    Row prev(const Row &current, std::string_view sortColumn) const;

    void append(const engine::ValueMap &data);
    // Replaces cells, by row key and column; gives back what was there.
    engine::ValueMap setOverrides(const engine::ValueMap &rows);

private:
    explicit TypeTable(std::string name) : _name(std::move(name)) {}

    const std::vector<Row> &all() const;
    template <class Condition> Filtered<TypeTable> filter(Condition &&passes) const;
    void add(std::string_view key, Row row) const;

    std::string _name;
    std::string _hash;
    engine::ValueMap _data;
    // The rows and their keys, in the same order; fewer than `_data` has until somebody asks.
    mutable std::vector<Row> _rows;
    mutable engine::MapKeys _keys;
};
