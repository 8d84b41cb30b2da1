/*
 * Reads and writes the columns of one row. A read looks in the row's own data, then in the type
 * row that the column "type" selects, and ends at 0. Local writes go through `change`, which puts
 * the events round the write and marks the row set for saving, while `receiveUpdateFromRowSet`
 * swaps the whole content for the row set. The row must be held by a shared pointer, because
 * handlers are given `shared_from_this`.
 */
#include "data/rows/MarrowenRow.h"

#include "data/markup/MarrowenML.h"
#include "data/rows/Adjacent.h"
#include "data/rows/MarrowenAuthority.h"
#include "data/rows/Reading.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Waiting.h"
#include "engine/value/Convert.h"
#include "engine/value/Unicode.h"

#include <cxxabi.h>

using namespace engine;

MarrowenRow::MarrowenRow(MarrowenRowSet &rowSet, ValueMap data) : _data(std::move(data)), _rowSet(rowSet) {}

Value MarrowenRow::operator[](std::string_view column) const {
    // A column that is present but none counts as missing and falls through to the type row.
    if (const Value *own = _data.find(column); own && !own->isNone())
        return *own;
    if (const auto &type = typeRow())
        if (const Value cell = (*type)[column]; !cell.isNone())
            return cell.isText() ? Value(type->getString(column)) : cell;
    return 0;
}

void MarrowenRow::set(std::string_view column, const Value &value) {
    change([&] { _data.set(column, value); });
}

int MarrowenRow::getInt(std::string_view column) const {
    return reading::integer((*this)[column]);
}

double MarrowenRow::getDouble(std::string_view column) const {
    return reading::number((*this)[column]).value_or(0);
}

float MarrowenRow::getFloat(std::string_view column) const {
    return float(getDouble(column));
}

std::string MarrowenRow::getString(std::string_view column) const {
    return convert::toText((*this)[column]);
}

std::shared_ptr<MarrowenMLNode> MarrowenRow::getMML(std::string_view column, int level,
                                                    const std::shared_ptr<MarrowenObject> &who) const {
    return MarrowenML::Make(getString(column), level, who);
}

std::shared_ptr<TypeRow> MarrowenRow::type() const {
    return typeRow();
}

const std::shared_ptr<TypeRow> &MarrowenRow::typeRow() const {
    static const std::shared_ptr<TypeRow> none;
    const Value *type = _data.find("type");
    if (!type || type->isNone())
        return none;
    const int id = int(reading::wholeNumber(*type).value_or(0));
    // The version is empty at first, so the first call always selects. After that only a new table
    // version or another id does; a null result is kept too, so a type that isn't found costs one
    // lookup and not one for each read.
    if (_typeVersion != TypeSelect::version() || _typeId != id) {
        _type = TypeSelect::Select(_rowSet.name(), id);
        _typeVersion = TypeSelect::version();
        _typeId = id;
    }
    return _type;
}

std::string MarrowenRow::rowKey() const {
    const MarrowenObject &object = _rowSet.marrowenObject();
    std::string key;
    for (const std::string &column : authority().getKeys(object.type(), _rowSet.name()))
        key += getString(column) + '|';
    // Each part adds a bar behind itself, so "3" and "5" make "3|5|" and lose the last one: "3|5".
    if (!key.empty())
        key.pop_back();
    return key;
}

MarrowenAuthority &MarrowenRow::authority() const {
    return _rowSet.marrowenObject().authority();
}

std::shared_ptr<MarrowenRow> MarrowenRow::next() const {
    return adjacent::next(_rowSet._rows, this);
}

std::shared_ptr<MarrowenRow> MarrowenRow::prev() const {
    return adjacent::prev(_rowSet._rows, this);
}

std::string MarrowenRow::columnOf(const std::type_info &type) {
    // The demangled name is allocated with malloc, hence `std::free` as the deleter.
    const std::unique_ptr<char, void (*)(void *)> spelt(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                        std::free);
    const std::string_view name = spelt.get();
    // Drops the namespaces. Without a colon `rfind` gives npos, and npos + 1 wraps round to 0,
    // which keeps the whole name.
    return unicode::fold(name.substr(name.rfind(':') + 1));
}

void MarrowenRow::update(const ValueMap &data) {
    if (!authority().isDevice())
        return;
    // All columns are merged within one change, so the handlers run once and see the row complete.
    change([&] {
        for (const auto &[column, value] : data)
            _data.set(column, value);
    });
}

void MarrowenRow::receiveUpdateFromRowSet(ValueMap data) {
    raise(onBeforeUpdate);
    // Columns that the new data lacks are gone afterwards. The row set's own events are left to
    // `MarrowenRowSet::put`, which calls this.
    _data = std::move(data);
    _rowSet.deviceAuthorityBecomeDirty();
    raise(onUpdate);
    scheduleFrameAfterChange();
}

// A write by the game itself. What the server owns tells only who watches this very row.
template <class Write> void MarrowenRow::change(Write &&write) {
    // On the device the events nest: row set before, row before, the write, row after, row set
    // after.
    const bool isDevice = authority().isDevice();
    if (isDevice)
        _rowSet.raise(_rowSet.onBeforeUpdate, shared_from_this());
    raise(onBeforeUpdate);
    write();
    _rowSet.deviceAuthorityBecomeDirty();
    raise(onUpdate);
    scheduleFrameAfterChange();
    if (isDevice) {
        _rowSet.raise(_rowSet.onUpdate, shared_from_this());
        _rowSet.scheduleFrameAfterChange();
    }
}

void MarrowenRow::raise(const Event<std::shared_ptr<MarrowenRow>> &event) {
    if (event.hasHandlers() && MarrowenAuthority::SEND_EVENTS())
        event.raise(shared_from_this());
}

void MarrowenRow::scheduleFrameAfterChange() {
    // Nothing is scheduled without a handler, so one that is attached after a change doesn't hear
    // of it.
    if (_frameAfter || !OnFrameAfterChange.hasHandlers())
        return;
    _frameAfter = true;
    nextFrame([row = shared_from_this()] {
        // Cleared before the event, so that a change made by a handler schedules another frame.
        row->_frameAfter = false;
        row->OnFrameAfterChange.raise(row);
    });
}
