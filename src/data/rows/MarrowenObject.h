#pragma once

#include "data/rows/MarrowenRowSet.h"

// One thing that data is kept about, a player or a club: named row sets of keyed rows. Owned by its authority for the
// life of the process.
class MarrowenObject : public std::enable_shared_from_this<MarrowenObject> {
public:
    MarrowenObject(std::string id, std::string type, MarrowenAuthority &authority);
    virtual ~MarrowenObject() = default;

    const std::string &id() const { return _id; }
    const std::string &type() const { return _type; }
    MarrowenAuthority &authority() const { return _authority; }

    // Logs a row set that doesn't exist; `getRowSet` doesn't.
    std::shared_ptr<MarrowenRowSet> operator[](std::string_view rowSet) const;
    std::shared_ptr<MarrowenRowSet> getRowSet(std::string_view name) const;

    // The row "" of the row set named like the type, "users" for "user"; none when there is none.
    std::shared_ptr<MarrowenRow> defaultRow() const;
    // The row "" of "personal", made when it is missing.
    std::shared_ptr<MarrowenRow> personal();
    // Of the default row; 0 without one.
    engine::Value val(std::string_view column) const;
    int getInt(std::string_view column) const;
    int valInt(std::string_view column) const { return getInt(column); }

    engine::ValueMap nativeData() const;
    void setNativeData(const engine::ValueMap &data);
    void reset();
    void clearAllData() { reset(); }

    // Instructions of the server, passed to the row set that they name.
    void update(const engine::ValueMap &meta, engine::ValueMap data);
    void remove(const engine::ValueMap &meta);
    virtual void create() {}

private:
    const std::shared_ptr<MarrowenRowSet> &add(std::string rowSet);

    std::string _id;
    std::string _type;
    std::string _defaultRowSet; // "users" of "user"
    MarrowenAuthority &_authority;
    std::vector<std::shared_ptr<MarrowenRowSet>> _rowSets; // in the order of their definition
};
