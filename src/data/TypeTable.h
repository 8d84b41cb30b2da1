#pragma once

#include "data/MarrowenRowSet.h"
#include "data/TypeRow.h"

// A table of static game data: levels, prices, texts, schedules. Rows by key, in the server's order. Filters give new
// tables that share the rows.
class TypeTable : public std::enable_shared_from_this<TypeTable> {
public:
    using Row = std::shared_ptr<TypeRow>;

    // One condition of `whereOr`.
    struct Where {
        std::string column;
        std::string operation;
        engine::Value value; // a whole number, a decimal or a text: it decides how cells are compared
    };

    TypeTable(std::string name, const engine::ValueMap &data, std::string hash = {});

    const std::string &name() const { return _name; }
    const std::string &hash() const { return _hash; }
    std::size_t count() const { return _rows.size(); }
    const std::vector<Row> &rows() const { return _rows; }
    std::vector<Row>::const_iterator begin() const { return _rows.begin(); }
    std::vector<Row>::const_iterator end() const { return _rows.end(); }

    Row first() const { return _rows.empty() ? nullptr : _rows.front(); }
    Row last() const { return _rows.empty() ? nullptr : _rows.back(); }
    Row random() const;
    Row row(std::string_view key) const;
    Row row(int id) const;
    bool containsRow(const Row &row) const;

    std::vector<std::string> listString(std::string_view column) const;
    float max(std::string_view column) const;
    std::vector<Row> sort(std::string_view column, bool desc = false) const;
    std::shared_ptr<TypeTable> where(std::string_view column, std::string_view operation,
                                     const engine::Value &value) const;
    std::shared_ptr<TypeTable> whereIn(std::string_view column, const engine::ValueList &values) const;
    std::shared_ptr<TypeTable> whereNotIn(std::string_view column, const engine::ValueList &values) const;
    std::shared_ptr<TypeTable> whereOr(const std::vector<Where> &conditions) const;
    Row weightedRandom(std::string_view column) const;
    Row next(const Row &current, std::string_view sortColumn) const;
    Row prev(const Row &current, std::string_view sortColumn) const;
    Row alt(const engine::ValueList &values) const;

    void append(const engine::ValueMap &data);

private:
    explicit TypeTable(std::string name) : _name(std::move(name)) {}

    std::string _name;
    std::string _hash;
    std::vector<Row> _rows;
    std::unordered_map<std::string, std::size_t> _byKey; // place in _rows
};
