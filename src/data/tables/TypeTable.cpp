/*
 * Holds the rows of one table and answers queries on them. The data is kept as maps until `all`
 * builds the row objects, with `_keys` and `_rows` in the same order; code that touches either
 * directly must have called `all` first. Filters copy keys and row pointers into a new table, so
 * an override on a row shows in every filtered table holding it. Sorting, neighbours and weighted
 * choice work on those same row objects.
 */
#include "data/tables/TypeTable.h"

#include "core/config/Config.h"
#include "data/rows/Adjacent.h"
#include "data/rows/Reading.h"
#include "data/tables/TypeSelect.h"
#include "engine/value/Convert.h"
#include "engine/value/Random.h"
#include "engine/value/ValueList.h"

#include <unordered_set>

using namespace engine;

namespace {

template <class Number> bool compare(Number cell, std::string_view operation, Number value) {
    if (operation == "=")
        return cell == value;
    if (operation == "!=")
        return cell != value;
    if (operation == ">")
        return cell > value;
    if (operation == ">=")
        return cell >= value;
    if (operation == "<")
        return cell < value;
    // An unknown operation matches nothing.
    return operation == "<=" && cell <= value;
}

bool hasText(const TypeRow &row, std::string_view column, std::string_view text) {
    const Value *cell = row.cells().find(column);
    // A missing cell counts as empty text, so comparing with "" also finds rows without the
    // column.
    return cell && cell->isText() ? cell->text() == text : (cell ? convert::toText(*cell) : "") == text;
}

std::unordered_set<std::string> textsOf(const ValueList &values) {
    std::unordered_set<std::string> texts;
    for (const Value &value : values)
        texts.insert(convert::toText(value));
    return texts;
}

struct Sorted {
    float value;
    TypeTable::Row row;
};

// "Nearly equal" is no order that the standard sorts may be given; merging bears any comparison.
void mergeSort(std::vector<Sorted> &rows) {
    const auto isBefore = [](const Sorted &left, const Sorted &right) {
        // Before means smaller by at least a thousandth: 1.0 and 1.0005 tie. Ties do not chain:
        // 1.0 ties with 1.0006 and that with 1.0012, yet 1.0 comes before 1.0012.
        return (left.value - right.value) * 1000 <= -1;
    };
    std::vector<Sorted> merged(rows.size());
    // Each pass merges runs of `width` into `merged`, and the swap brings the result back to
    // `rows`, also after the last pass.
    for (std::size_t width = 1; width < rows.size(); width *= 2, rows.swap(merged))
        for (std::size_t begin = 0; begin < rows.size(); begin += 2 * width) {
            const std::size_t middle = std::min(begin + width, rows.size());
            const std::size_t end = std::min(middle + width, rows.size());
            for (std::size_t left = begin, right = middle, to = begin; to < end; ++to) {
                // The right side wins only when strictly before, so ties keep their order. A run
                // without a partner is still copied, since the swap would otherwise lose it.
                const bool takeRight = left == middle || (right < end && isBefore(rows[right], rows[left]));
                merged[to] = std::move(rows[takeRight ? right++ : left++]);
            }
        }
}

} // namespace

TypeTable::TypeTable(std::string name, const ValueMap &data, std::string hash)
    : _name(std::move(name)), _hash(std::move(hash)), _data(data) {
    // Every row ends up with an id: one that is not a map becomes a row with nothing but its id,
    // and one without the column takes its key.
    for (const auto &[key, cells] : data)
        if (!cells.isMap())
            _data.set(key, ValueMap{{"id", key}});
        else if (!cells.map().has("id"))
            cells.map().set("id", key);
}

const std::vector<TypeTable::Row> &TypeTable::all() const {
    // A filter's result has rows but empty `_data`, so this never builds anything for it.
    if (_rows.size() < _data.size()) {
        const Name name(_name);
        _rows.reserve(_data.size());
        for (const auto &[key, cells] : _data)
            add(key, std::make_shared<TypeRow>(name, cells.map()));
    }
    return _rows;
}

void TypeTable::add(std::string_view key, Row row) const {
    _keys.add(key);
    _rows.push_back(std::move(row));
}

TypeTable::Row TypeTable::random() const {
    return all().empty() ? nullptr : Random::global().pick(all());
}

TypeTable::Row TypeTable::row(std::string_view key) const {
    // Must precede the search: `_keys` is empty until the rows are built, and every key would seem
    // to be missing.
    const auto &every = all();
    const std::size_t place = _keys.find(key);
    return place == MapKeys::none ? nullptr : every[place];
}

TypeTable::Row TypeTable::row(int id) const {
    return row(std::to_string(id));
}

TypeTable::Row TypeTable::alt(const ValueList &values) const {
    const auto columns = Config::MarrowenTypeAlts().find(_name);
    if (columns == Config::MarrowenTypeAlts().end())
        return nullptr;
    const auto found = std::ranges::find_if(all(), [&](const Row &row) {
        // Values are matched to the configured columns by position, as text; a different number of
        // values matches no row.
        return std::ranges::equal(columns->second, values, [&](const std::string &column, const Value &value) {
            return hasText(*row, column, convert::toText(value));
        });
    });
    return found == end() ? nullptr : *found;
}

bool TypeTable::containsRow(const Row &row) const {
    // Compares addresses, not contents: a reloaded row with equal cells does not count.
    return std::find(begin(), end(), row) != end();
}

std::vector<std::string> TypeTable::listString(std::string_view column) const {
    std::vector<std::string> texts;
    for (const Row &row : all())
        texts.push_back(convert::toText((*row)[column]));
    return texts;
}

float TypeTable::max(std::string_view column) const {
    float most = -9999;
    // A missing or unreadable cell counts as 0, so a column of -5 with one gap gives 0.
    for (const Row &row : all())
        most = std::max(most, float(reading::number((*row)[column]).value_or(0)));
    return most;
}

std::vector<TypeTable::Row> TypeTable::sort(std::string_view column, bool desc) const {
    std::vector<Sorted> sorted;
    // Negating instead of reversing keeps ties in table order both ways: 3, 5a, 5b sorted
    // descending gives 5a, 5b, 3.
    for (const Row &row : all())
        sorted.push_back({desc ? -row->getFloat(column) : row->getFloat(column), row});
    mergeSort(sorted);
    std::vector<Row> result;
    for (Sorted &entry : sorted)
        result.push_back(std::move(entry.row));
    return result;
}

template <class Condition> Filtered<TypeTable> TypeTable::filter(Condition &&passes) const {
    // The constructor is private, which rules out make_shared.
    const Filtered<TypeTable> result(new TypeTable(_name));
    const auto &every = all();
    for (std::size_t place = 0; place < every.size(); ++place)
        if (passes(*every[place]))
            result->add(_keys[place], every[place]);
    return result;
}

Filtered<TypeTable> TypeTable::where(std::string_view column, std::string_view operation, const Value &value) const {
    // The value is narrowed to float like the cells; as a double, 0.1 would never equal a cell's
    // 0.1f.
    if (value.kind() == Value::Kind::Float || value.kind() == Value::Kind::Double)
        return filter([&, number = float(value.number())](const TypeRow &row) {
            return compare(row.getFloat(column), operation, number);
        });
    if (value.isNumber())
        return filter([&, number = value.integer()](const TypeRow &row) {
            // Widened to 64 bits so that a value beyond the range of int, such as 3000000000,
            // still compares correctly.
            return compare(std::int64_t(row.getInt(column)), operation, number);
        });
    return filter([&, text = convert::toText(value)](const TypeRow &row) {
        return hasText(row, column, text) == (operation == "=");
    });
}

Filtered<TypeTable> TypeTable::where(std::string_view column, MarrowenRowSet::Operator operation,
                                     std::string_view value) const {
    if (operation != MarrowenRowSet::In && operation != MarrowenRowSet::NotIn)
        return where(column, operation == MarrowenRowSet::Equals ? "=" : "!=", Value(value));
    ValueList parts;
    // Runs once more when begin equals the size, so "3," yields "3" and "", and an empty value
    // yields one empty part. Spaces around commas stay in the parts.
    for (std::size_t begin = 0; begin <= value.size();) {
        const std::size_t end = std::min(value.find(',', begin), value.size());
        parts.add(value.substr(begin, end - begin));
        begin = end + 1;
    }
    return operation == MarrowenRowSet::In ? whereIn(column, parts) : whereNotIn(column, parts);
}

Filtered<TypeTable> TypeTable::whereIn(std::string_view column, const ValueList &values) const {
    // Works on the unresolved cell, compared as text. An empty list keeps no row here and every
    // row in whereNotIn.
    return filter(
        [&, texts = textsOf(values)](const TypeRow &row) { return texts.contains(convert::toText(row[column])); });
}

Filtered<TypeTable> TypeTable::whereNotIn(std::string_view column, const ValueList &values) const {
    return filter(
        [&, texts = textsOf(values)](const TypeRow &row) { return !texts.contains(convert::toText(row[column])); });
}

Filtered<TypeTable> TypeTable::whereOr(const std::vector<Where> &conditions) const {
    const Filtered<TypeTable> result(new TypeTable(_name));
    for (const Where &condition : conditions) {
        const auto kept = where(condition);
        for (std::size_t place = 0; place < kept->count(); ++place)
            if (!result->row(kept->_keys[place]))
                result->add(kept->_keys[place], kept->_rows[place]);
    }
    return result;
}

TypeTable::Row TypeTable::weightedRandom(std::string_view column) const {
    std::int64_t sum = 0;
    for (const Row &row : all())
        sum += row->getInt(column);
    std::int64_t rest = Random::global().whole(1, sum + 1);
    // Weights 2, 0, 3: a draw of 1 or 2 stops at the first row, 3 to 5 at the third. A zero weight
    // leaves `rest` above 0, so that row is never chosen.
    for (const Row &row : all())
        if ((rest -= row->getInt(column)) <= 0)
            return row;
    return nullptr;
}

TypeTable::Row TypeTable::next(const Row &current, std::string_view sortColumn) const {
    // The current row is passed by address, so it has to be this table's own object; TypeRow swaps
    // in its counterpart before calling. The whole table is sorted on every call.
    return adjacent::next(sort(sortColumn), current.get());
}

TypeTable::Row TypeTable::prev(const Row &current, std::string_view sortColumn) const {
    return adjacent::prev(sort(sortColumn), current.get());
}

void TypeTable::append(const ValueMap &data) {
    const TypeTable added(_name, data);
    _hash.clear();
    // Builds the existing rows before `_data` grows. Otherwise `_keys` would be empty, known rows
    // would be added as new ones, and a later build would add them all again.
    all();
    // `count` also builds the rows of `added`, which the direct access to its keys and rows below
    // relies on.
    for (std::size_t place = 0; place < added.count(); ++place) {
        const std::string_view key = added._keys[place];
        const std::size_t known = _keys.find(key);
        _data.set(key, added._rows[place]->cells());
        if (known == MapKeys::none)
            add(key, added._rows[place]);
        else
            _rows[known] = added._rows[place];
    }
    TypeSelect::changed();
}

ValueMap TypeTable::setOverrides(const ValueMap &rows) {
    ValueMap replaced;
    for (const auto &[key, cells] : rows)
        if (const Row overridden = row(key))
            replaced.set(key, overridden->setOverrides(cells.map()));
    TypeSelect::changed();
    return replaced;
}
