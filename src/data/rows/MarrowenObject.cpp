/*
 * Keeps the row sets of one object and passes reads, stored data and server instructions to them
 * by name. The constructor makes a row set for each name in the authority's definition, and
 * `setNativeData` adds one for a name that it meets beyond those. Plain reads answer a missing row
 * set with null or 0, while a server instruction for one throws.
 */
#include "data/rows/MarrowenObject.h"

#include "data/rows/MarrowenAuthority.h"
#include "engine/base/Log.h"
#include "engine/value/Convert.h"
#include "engine/value/Unicode.h"

#include <stdexcept>

using namespace engine;

namespace {

// The row set that an instruction of the server names. An answer that names none is damaged and ends there.
std::shared_ptr<MarrowenRowSet> named(const MarrowenObject &object, const ValueMap &meta) {
    const std::string name = convert::toText(meta["row_set"]);
    if (auto rowSet = object[name])
        return rowSet;
    throw std::runtime_error("an instruction names the row set \"" + name + "\", which " + object.type() + " " +
                             object.id() + " doesn't have");
}

} // namespace

MarrowenObject::MarrowenObject(std::string id, std::string type, MarrowenAuthority &authority)
    : _id(std::move(id)),
      _type(std::move(type)),
      _defaultRowSet(unicode::lowerAscii(_type) + "s"),
      _authority(authority) {
    // `getDef` returns a vector of its own, so the names can be moved out of it without harming
    // the definitions.
    for (std::string &rowSet : authority.getDef(_type))
        add(std::move(rowSet));
}

std::shared_ptr<MarrowenRowSet> MarrowenObject::operator[](std::string_view rowSet) const {
    auto found = getRowSet(rowSet);
    if (!found)
        log::error("Cannot find rowset" + std::string(rowSet));
    return found;
}

std::shared_ptr<MarrowenRowSet> MarrowenObject::getRowSet(std::string_view name) const {
    for (const auto &rowSet : _rowSets)
        if (rowSet->name() == name)
            return rowSet;
    return nullptr;
}

std::shared_ptr<MarrowenRow> MarrowenObject::defaultRow() const {
    const auto rowSet = getRowSet(_defaultRowSet);
    return rowSet ? rowSet->find("") : nullptr;
}

std::shared_ptr<MarrowenRow> MarrowenObject::personal() {
    const auto rowSet = getRowSet("personal");
    return rowSet ? rowSet->getOrCreate({""}) : nullptr;
}

Value MarrowenObject::val(std::string_view column) const {
    const auto row = defaultRow();
    return row ? (*row)[column] : Value(0);
}

int MarrowenObject::getInt(std::string_view column) const {
    const auto row = defaultRow();
    return row ? row->getInt(column) : 0;
}

ValueMap MarrowenObject::nativeData() const {
    ValueMap data;
    for (const auto &rowSet : _rowSets)
        data.set(rowSet->name(), rowSet->nativeData());
    return data;
}

void MarrowenObject::setNativeData(const ValueMap &data) {
    for (const auto &[name, rows] : data)
        if (rows.isMap()) {
            // A row set that the data doesn't name keeps its rows; one that it names is replaced,
            // not merged with what was in memory.
            const auto rowSet = getRowSet(name);
            (rowSet ? rowSet : add(std::string(name)))->replace(rows.map());
        }
}

void MarrowenObject::reset() {
    for (const auto &rowSet : _rowSets)
        rowSet->reset();
}

void MarrowenObject::update(const ValueMap &meta, ValueMap data) {
    // `named` throws before anything is touched, so a bad instruction leaves the object as it was.
    named(*this, meta)->update(meta, std::move(data));
}

void MarrowenObject::remove(const ValueMap &meta) {
    named(*this, meta)->remove(meta);
}

const std::shared_ptr<MarrowenRowSet> &MarrowenObject::add(std::string rowSet) {
    // The read can't move into the constructor of the row set: on the device it marks the set as
    // dirty, which calls `shared_from_this` and so needs a shared pointer that already owns it.
    // The returned reference points into `_rowSets` and holds only until the next `add`.
    _rowSets.push_back(std::make_shared<MarrowenRowSet>(*this, std::move(rowSet)));
    _rowSets.back()->deviceAuthorityRead();
    return _rowSets.back();
}
