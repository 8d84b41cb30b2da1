#pragma once

#include "data/tables/TypeRow.h"
#include "engine/base/Event.h"
#include "engine/value/Enum.h"
#include "engine/value/ValueMap.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

class MarrowenAuthority;
class MarrowenMLNode;
class MarrowenObject;
class MarrowenRowSet;

// One row of player data: columns by name. What the row lacks is read from its type row, a row of the game table named
// like the row set, and then as 0; so reading never fails. Owned by its row set.
class MarrowenRow : public std::enable_shared_from_this<MarrowenRow> {
public:
    MarrowenRow(MarrowenRowSet &rowSet, engine::ValueMap data);

    // The column with its fallbacks; never none.
    engine::Value operator[](std::string_view column) const;
    engine::Value getObject(std::string_view column) const { return (*this)[column]; }
    // A local write that shows a change at once; the row's events are raised.
    void set(std::string_view column, const engine::Value &value);

    int getInt(std::string_view column) const;
    bool getBool(std::string_view column) const { return getInt(column) != 0; }
    double getDouble(std::string_view column) const;
    float getFloat(std::string_view column) const;
    std::string getString(std::string_view column) const;
    template <engine::Enumeration E> E getEnum(std::string_view column) const {
        return engine::parseEnum<E>(getString(column)).value_or(E{});
    }
    // The row's own column as `reading::as` has it, else the type row's as `TypeRow::get` has it, else the type's zero.
    template <class T> T get(std::string_view column) const {
        if (const engine::Value *own = _data.find(column))
            return reading::as<T>(*own);
        return typeRow() && typeRow()->hasColumn(column) ? typeRow()->get<T>(column) : T{};
    }
    // From the column that is named like the enumeration: "rarity" for `Rarity`.
    template <engine::Enumeration E> E get() const { return get<E>(columnOf(typeid(E))); }
    std::shared_ptr<MarrowenMLNode> getMML(std::string_view column, int level = 1,
                                           const std::shared_ptr<MarrowenObject> &who = nullptr) const;

    std::shared_ptr<TypeRow> type() const;
    std::string rowKey() const;
    MarrowenRowSet &rowSet() const { return _rowSet; }
    MarrowenAuthority &authority() const;
    // The neighbours in the order of the row set, round its ends; none when that is empty.
    std::shared_ptr<MarrowenRow> next() const;
    std::shared_ptr<MarrowenRow> prev() const;
    // The row's own columns, live.
    const engine::ValueMap &nativeData() const { return _data; }
    void setNativeData(engine::ValueMap data) { _data = std::move(data); }

    // Merges columns into a row of the device; rows of the server stay as they are.
    void update(const engine::ValueMap &data);
    // Replaces all columns, on behalf of the row set.
    void receiveUpdateFromRowSet(engine::ValueMap data);

    // Marked to be removed unless the server's answer names it.
    bool purgeTaget() const { return _purgeTarget; }
    void setPurgeTaget(bool target) { _purgeTarget = target; }

    engine::Event<std::shared_ptr<MarrowenRow>> onBeforeUpdate;
    engine::Event<std::shared_ptr<MarrowenRow>> onUpdate;
    engine::Event<std::shared_ptr<MarrowenRow>> onBeforeDelete;
    // Once in the frame after any number of changes.
    engine::Event<std::shared_ptr<MarrowenRow>> OnFrameAfterChange;

private:
    friend class MarrowenRowSet;

    void raise(const engine::Event<std::shared_ptr<MarrowenRow>> &event);
    void scheduleFrameAfterChange();
    template <class Write> void change(Write &&write);
    const std::shared_ptr<TypeRow> &typeRow() const;
    static std::string columnOf(const std::type_info &type);

    engine::ValueMap _data;
    MarrowenRowSet &_rowSet;
    std::string _key; // under which the row set keeps it
    bool _frameAfter = false;
    bool _purgeTarget = false;

    // The type row that was found last: most reads fall back to it.
    mutable std::shared_ptr<TypeRow> _type;
    mutable std::optional<unsigned> _typeVersion;
    mutable int _typeId = 0;
};
