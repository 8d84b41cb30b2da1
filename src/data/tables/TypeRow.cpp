/*
 * Turns the cells of one table row into typed values. Named getters such as getInt go through
 * getRaw, which resolves a lookup cell first; the `get` specialisations go through `expected`,
 * which logs a missing column and passes the cell on unresolved. Neighbours are looked up in
 * whichever table is registered under the row's table name at the time of the call. Overrides give
 * the row cells of its own, apart from those its table keeps.
 */
#include "data/tables/TypeRow.h"

#include "contract/GrowthFunctions.h"
#include "core/creation/Creation.h"
#include "core/values/Conversion.h"
#include "data/markup/MarrowenML.h"
#include "data/rows/Reading.h"
#include "data/tables/LocalizationLoader.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/ValueLookup.h"
#include "engine/base/Log.h"
#include "engine/value/Convert.h"
#include "engine/value/Json.h"

using namespace engine;

namespace {

std::string place(const TypeRow &row) {
    return "(" + std::string(row.tableName()) + ":" + convert::toText(row["id"]) + ")";
}

// The row itself, or the one that has taken its place.
TypeTable::Row counterpart(const TypeRow &row, const TypeTable &table) {
    // The table holds pointers to non-const rows, so const is cast away just to compare addresses.
    // After a reload this object is no longer in the table, and the row with the same id stands in
    // for it; null if that id is gone.
    const auto itself = std::const_pointer_cast<TypeRow>(row.shared_from_this());
    return table.containsRow(itself) ? itself : table.row(row.id());
}

} // namespace

std::shared_ptr<TypeTable> TypeRow::table() const {
    return TypeSelect::Select(tableName());
}

Value TypeRow::getRaw(std::string_view column) const {
    const Value *cell = _cells.find(column);
    return cell ? ValueLookup::Lookup(*cell) : Value();
}

int TypeRow::getInt(std::string_view column) const {
    return reading::integer(getRaw(column));
}

std::int64_t TypeRow::getInt64(std::string_view column) const {
    return reading::wholeNumber(getRaw(column)).value_or(0);
}

float TypeRow::getFloat(std::string_view column) const {
    return float(reading::number(getRaw(column)).value_or(0));
}

std::string TypeRow::getString(std::string_view column) const {
    if (!hasColumn(column)) {
        log::error("Couldn't find " + std::string(column) + " in type row " + place(*this));
        return {};
    }
    const Value value = getRaw(column);
    // `translate` gets the resolved value itself, before any conversion; the value's own text is
    // used only when there is no translation.
    if (const auto translation = LocalizationLoader::translate(value))
        return *translation;
    return convert::toText(value);
}

Value TypeRow::getJson(std::string_view column) const {
    if (!hasColumn(column)) {
        log::error(std::string(column) + " was not found in this type table " + place(*this));
        return {};
    }
    const Value value = getRaw(column);
    // Text is parsed anew on each call, so keep the result when reading in a loop. A cell that
    // already came as a map or list is returned unparsed.
    return value.isText() ? json::decode(value.text()) : value;
}

ListOrNone TypeRow::getJsonList(std::string_view column) const {
    return ListOrNone(getJson(column));
}

Value TypeRow::getJsonDictionary(std::string_view column) const {
    const Value value = getJson(column);
    // A cell holding the list [1,2] gives none, so callers have two cases to handle: a map or
    // nothing.
    return value.isMap() ? value : Value();
}

Ref<Sprite> TypeRow::getSprite(std::string_view column) const {
    return Helpers::SharedSprite(convert::toText(getRaw(column)));
}

std::shared_ptr<MarrowenMLNode> TypeRow::getMML(std::string_view column, int level,
                                                const std::shared_ptr<MarrowenObject> &who) const {
    return MarrowenML::Make(getString(column), level, who);
}

Value TypeRow::expected(std::string_view column) const {
    if (!hasColumn(column))
        log::error(std::string(column) + " is not in type row!");
    return _cells[column];
}

template <> Colour TypeRow::get<Colour>(std::string_view column) const {
    const std::string text = convert::toText(expected(column));
    // An empty cell gives the default colour and never reaches the parser.
    return text.empty() ? Colour() : Helpers::stringToColor(text);
}

template <> Ref<Sprite> TypeRow::get<Ref<Sprite>>(std::string_view column) const {
    return Helpers::SharedSprite(expected(column));
}

template <> Ref<SceneObject> TypeRow::get<Ref<SceneObject>>(std::string_view column) const {
    return Helpers::CreateSceneObject(expected(column));
}

template <> std::string TypeRow::get<std::string>(std::string_view column) const {
    const Value value = expected(column);
    const auto translation = LocalizationLoader::translate(value, LocalizationLoader::Reader::Device);
    return translation ? *translation : convert::toText(value);
}

template <>
std::shared_ptr<MarrowenMLNode> TypeRow::get<std::shared_ptr<MarrowenMLNode>>(std::string_view column) const {
    const Value value = expected(column);
    // A list is passed on with its structure; whatever else is flattened to text first.
    return MarrowenML::Make(value.isList() ? value : convert::toText(value));
}

double TypeRow::runFunction(std::string_view column, double level) const {
    return Functions::run(getString(column), level);
}

std::shared_ptr<TypeRow> TypeRow::next() const {
    const auto rows = table();
    // Null when no table of this name is registered.
    return rows ? rows->next(counterpart(*this, *rows), "id") : nullptr;
}

std::shared_ptr<TypeRow> TypeRow::prev() const {
    const auto rows = table();
    return rows ? rows->prev(counterpart(*this, *rows), "id") : nullptr;
}

ValueMap TypeRow::setOverrides(const ValueMap &cells) {
    ValueMap replaced;
    // The row and its table's `_data` share cells until now. Writing into a deep copy keeps the
    // override out of the server's data.
    ValueMap changed = _cells.deepCopy();
    for (const auto &[column, value] : cells) {
        // Only columns that existed are reported: with {price: 5}, overriding {price: 7, tag: 1}
        // returns {price: 5}, and the row now has both columns.
        if (const Value *old = changed.find(column))
            replaced.set(column, *old);
        changed.set(column, value);
    }
    _cells = changed;
    return replaced;
}
