/*
 * Answers reads by key from one shared record that may hold overrides, a map, a player's row or
 * wrapper, and a type row. Control runs through find, which picks the first holder of the key and
 * also names the author of the value. getObject and getPlain use that author to decide whether a
 * text goes through ValueLookup, and the typed getters convert what getObject returns. Since
 * copies share the record, an override or a merge made through one copy shows in all of them.
 */
#include "ui/binding/TieInDataSource.h"

#include "core/reporting/Logging.h"
#include "data/markup/Expressions.h"
#include "data/rows/MarrowenRowWrapper.h"
#include "data/tables/TypeSelect.h"
#include "data/tables/ValueLookup.h"
#include "engine/value/Convert.h"
#include "engine/value/Unicode.h"

using namespace engine;

// Only the constructors fill _row and _wrapper, and none fills both, so at most one of them is
// set.
struct TieInDataSource::Record {
    std::optional<ValueMap> _overrides;
    std::shared_ptr<MarrowenRow> _row;
    std::shared_ptr<TypeRow> _typeRow;
    std::optional<MarrowenRowWrapper> _wrapper;
    Value _dictionary;
    bool _isDisplayContent = false; // the dictionary is a game table's own
};

namespace {

// Null both when the value isn't a map and when the map lacks the key, so callers need no check of
// their own. The pointer leads into the map and is meant to be read at once.
const Value *entry(const Value &map, std::string_view key) {
    return map.isMap() ? map.map().find(key) : nullptr;
}

Value orEmptyText(Value value) {
    return value.isNone() ? Value("") : std::move(value);
}

} // namespace

TieInDataSource::TieInDataSource() : _record(std::make_shared<Record>()) {}

TieInDataSource::TieInDataSource(const ValueMap &dictionary) : TieInDataSource() {
    _record->_dictionary = dictionary;
}

TieInDataSource::TieInDataSource(const std::shared_ptr<TypeRow> &typeRow) : TieInDataSource() {
    addTypeRow(typeRow);
}

TieInDataSource::TieInDataSource(const std::shared_ptr<MarrowenRow> &row) : TieInDataSource() {
    _record->_row = row;
}

TieInDataSource::TieInDataSource(const ValueMap &dictionary, const std::shared_ptr<TypeRow> &typeRow)
    : TieInDataSource(dictionary) {
    addTypeRow(typeRow);
}

// A wrapper without a row is dropped here, because find and hasColumn use the wrapper's row
// without asking again whether there is one.
TieInDataSource::TieInDataSource(const MarrowenRowWrapper &wrapper) : TieInDataSource() {
    if (wrapper.row())
        _record->_wrapper = wrapper;
}

std::optional<TieInDataSource> TieInDataSource::From(const Value &value) {
    if (value.isMap())
        return value.map();
    if (const auto *source = value.as<TieInDataSource>())
        return *source;
    if (const auto *row = value.as<std::shared_ptr<MarrowenRow>>())
        return *row;
    if (const auto *typeRow = value.as<std::shared_ptr<TypeRow>>())
        return *typeRow;
    if (const auto *wrapper = value.as<MarrowenRowWrapper>())
        return *wrapper;
    return {};
}

// --- Writing ---

void TieInDataSource::addTypeRow(const std::shared_ptr<TypeRow> &typeRow) {
    // The flag goes up only if the column really gave a map. It makes find name the designer as
    // author, and makes merge copy the map before the first write.
    if (typeRow && typeRow->hasColumn("display_content")) {
        _record->_dictionary = typeRow->getJsonDictionary("display_content");
        _record->_isDisplayContent = _record->_dictionary.isMap();
    }
    setTypeRow(typeRow);
}

void TieInDataSource::setTypeRow(const std::shared_ptr<TypeRow> &typeRow) {
    _record->_typeRow = typeRow;
}

// With {a: 1} in the source and {a: 2, b: 3} as data, the result is {a: 1, b: 3} without
// overwriting and {a: 2, b: 3} with it. Merging a map into itself ends at once, so the loop never
// writes to the map it walks.
void TieInDataSource::merge(const Value &data, bool overwriteExisting) {
    Value &dictionary = _record->_dictionary;
    if (!data.isMap() || data == dictionary)
        return;
    if (dictionary.isNone()) {
        dictionary = data;
        return;
    }
    // The map still belongs to the game table, so it is copied before it is changed. Clearing the
    // flag makes this happen once; from then on find counts the entries as code's, and getPlain
    // returns their texts unresolved.
    if (std::exchange(_record->_isDisplayContent, false))
        dictionary = dictionary.deepCopy();
    // This is a handle on the same entries, not a second map, which is why setting keys on it
    // changes the dictionary.
    ValueMap own = dictionary.map();
    for (const auto &[key, value] : data.map())
        if (overwriteExisting || !own.has(key))
            own.set(key, value);
}

void TieInDataSource::setOverride(std::string_view key, Value value) {
    if (!_record->_overrides)
        _record->_overrides.emplace();
    _record->_overrides->set(key, std::move(value));
}

// --- Reading ---

Value TieInDataSource::operator[](std::string_view key) const {
    return _record->_overrides ? (*_record->_overrides)[key] : Value();
}

// The first holder of the key ends the search, whatever value it has there. If there is nowhere
// left to look, the value is none and the author is the enum's first, Designer.
std::pair<Value, TieInDataSource::Author> TieInDataSource::find(std::string_view key) const {
    const Record &record = *_record;
    if (const Value *value = record._overrides ? record._overrides->find(key) : nullptr)
        return {*value, Author::Code};
    if (const Value *value = entry(record._dictionary, key))
        return {*value, record._isDisplayContent ? Author::Designer : Author::Code};
    // A row ends the search even for a column it never wrote. The author tells the two cases
    // apart: a text from the row's own data is the player's and stays as written, an inherited one
    // is the designer's and gets resolved.
    if (record._row)
        return {(*record._row)[key], record._row->nativeData().has(key) ? Author::Player : Author::Designer};
    if (record._wrapper)
        return {record._wrapper->row()->nativeData()[key], Author::Player};
    if (!record._typeRow)
        return {};
    // This only leaves a trace in the log; the read below still takes place.
    if (!record._typeRow->hasColumn(key))
        Helpers::Log("Couldn't find " + std::string(key) + " in data source type row");
    const Value cell = (*record._typeRow)[key];
    return {cell.isText() ? Value(record._typeRow->getString(key)) : cell, Author::Designer};
}

Value TieInDataSource::getObject(std::string_view key) const {
    const auto [value, author] = find(key);
    return value.isText() && author == Author::Player ? value : orEmptyText(ValueLookup::Lookup(value));
}

// Differs from getObject only for texts that came from code: an override or map entry is resolved
// there and returned untouched here. Values that aren't texts go through the lookup in both.
Value TieInDataSource::getPlain(std::string_view key) const {
    const auto [value, author] = find(key);
    return value.isText() && author != Author::Designer ? value : orEmptyText(ValueLookup::Lookup(value));
}

std::string TieInDataSource::getString(std::string_view key) const {
    return convert::toText(getObject(key));
}

// The number is read from its text form, so 12 and "12" give the same. A value outside int, such
// as 3000000000, gives the default instead of wrapping around.
int TieInDataSource::getInt(std::string_view key, int defaultValue) const {
    const auto number = convert::parseInteger(getString(key));
    return number && std::in_range<int>(*number) ? int(*number) : defaultValue;
}

float TieInDataSource::getFloat(std::string_view key, float defaultValue) const {
    return float(convert::parseNumber(getString(key)).value_or(defaultValue));
}

// Texts and numbers follow different rules: the number 2 is true, but the text "2" is false, as is
// every text except "1" and "true" in any case.
bool TieInDataSource::getBool(std::string_view key) const {
    const Value value = getObject(key);
    if (value.isText())
        return value.text() == "1" || unicode::lowerAscii(value.text()) == "true";
    return value.isNumber() ? value.number() != 0 : value.flag();
}

std::shared_ptr<MarrowenMLNode> TieInDataSource::getMML(std::string_view key) const {
    const Value value = getObject(key);
    // getObject turns a missing value into the empty text, so that is what stands for "nothing"
    // here, not none.
    return value == Value("") ? nullptr : Helpers::GetMML(value, 1);
}

Value TieInDataSource::getDictionary(std::string_view key) const {
    const Value value = getObject(key);
    return value.isMap() ? value : Value();
}

Value TieInDataSource::getList(std::string_view key) const {
    const Value value = getObject(key);
    return value.isList() ? value : Value();
}

bool TieInDataSource::hasColumn(std::string_view key) const {
    const Record &record = *_record;
    const auto row = marrowenRow();
    return (record._overrides && record._overrides->has(key)) || (row && row->nativeData().has(key)) ||
           entry(record._dictionary, key) || (record._typeRow && record._typeRow->hasColumn(key));
}

const Value &TieInDataSource::dictionary() const {
    return _record->_dictionary;
}

std::shared_ptr<MarrowenRow> TieInDataSource::marrowenRow() const {
    return _record->_wrapper ? _record->_wrapper->row() : _record->_row;
}

std::shared_ptr<TypeRow> TieInDataSource::type() const {
    const auto row = marrowenRow();
    const auto ofRow = row ? row->type() : nullptr;
    return ofRow ? ofRow : _record->_typeRow;
}

// Each source found overwrites the one before, so the map wins over the type row, that over the
// wrapper's type, and that over the player's row. Overrides play no part.
std::shared_ptr<TypeRow> TieInDataSource::rarity() const {
    const Record &record = *_record;
    std::string text;
    if (record._row)
        text = record._row->getString("rarity");
    for (const auto &typeRow : {record._wrapper ? record._wrapper->type() : nullptr, record._typeRow})
        if (typeRow)
            text = convert::toText(typeRow->getRaw("rarity"));
    if (const Value *own = entry(record._dictionary, "rarity"))
        text = convert::toText(*own);
    // A range counts by its lower end: "3-5" is cut to "3", while "4" has no dash and stays whole.
    // "*" counts as 1.
    const auto id = convert::parseInteger(text == "*" ? "1" : text.substr(0, text.find('-')));
    return id ? TypeSelect::Select("rarities", *id) : nullptr;
}
