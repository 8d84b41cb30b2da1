#pragma once

#include "engine/object/Ref.h"
#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <memory>
#include <optional>

class MarrowenMLNode;
class MarrowenRow;
class MarrowenRowWrapper;
class TypeRow;

// The data of one cell or dialog, read by key: any mix of a player's row, a game table's row, a map and overrides.
// Copies share one record, and rows are read live. Each of these converts by itself, so both lines work:
//
//     dispatcher->dispatch(row);
//     dispatcher->dispatch(ValueMap{{"title", title}, {"amount", 40}});
//
// A key is looked for in the overrides, the map, the player's row (which falls back to its type row, then to 0) and
// the type row, in this order. What none of them has reads as the empty text.
class TieInDataSource {
public:
    TieInDataSource();
    TieInDataSource(const engine::ValueMap &dictionary); // held by reference
    TieInDataSource(const std::shared_ptr<TypeRow> &typeRow);
    TieInDataSource(const std::shared_ptr<MarrowenRow> &row);
    TieInDataSource(const engine::ValueMap &dictionary, const std::shared_ptr<TypeRow> &typeRow);
    TieInDataSource(const MarrowenRowWrapper &wrapper);

    // As a loose value, to stand in a list, in a state's parameters or in a call by name; and back. `From` also takes
    // a map and the `Value::of` a row, wrapper or type row; anything else gives nothing.
    operator engine::Value() const { return engine::Value::of(*this); }
    static std::optional<TieInDataSource> From(const engine::Value &value);

    // The row's column "display_content", if it has one, takes the place of the map.
    void addTypeRow(const std::shared_ptr<TypeRow> &typeRow);
    void setTypeRow(const std::shared_ptr<TypeRow> &typeRow);
    // Adds the entries of a map; without a map of its own, the source adopts this one. A game table never changes.
    void merge(const engine::Value &data, bool overwriteExisting);

    // Overrides. Takes whatever a receiver can show: also a colour, a sprite, an expression, rows or a `[this] { … }`.
    template <class T> void set(std::string_view key, T value) { setOverride(key, loose(std::move(value))); }
    engine::Value operator[](std::string_view key) const; // the override alone, or none

    // Lookup cells are resolved, except for texts in a row's own columns: a player may have written those.
    engine::Value getObject(std::string_view key) const;
    // For what players wrote and came in a map or an override: no text is resolved unless it is a game table's.
    engine::Value getPlain(std::string_view key) const;
    std::string getString(std::string_view key) const;
    int getInt(std::string_view key, int defaultValue = 0) const;
    float getFloat(std::string_view key, float defaultValue = 0) const;
    bool getBool(std::string_view key) const;
    std::shared_ptr<MarrowenMLNode> getMML(std::string_view key) const;
    engine::Value getDictionary(std::string_view key) const; // a map or none
    engine::Value getList(std::string_view key) const;       // a list or none
    // A program object that was `set`, such as `get<std::shared_ptr<TypeRow>>("row")`; T's zero for anything else.
    template <class T> T get(std::string_view key) const {
        const engine::Value value = getObject(key);
        return value.as<T>() ? *value.as<T>() : T{};
    }
    // Not for a column that the player's row only inherits from its type row.
    bool hasColumn(std::string_view key) const;

    const engine::Value &dictionary() const; // a map or none
    std::shared_ptr<MarrowenRow> marrowenRow() const;
    std::shared_ptr<TypeRow> type() const;
    std::shared_ptr<TypeRow> rarity() const; // the row of "rarities", or null

    // Whether both are the same record.
    friend bool operator==(const TieInDataSource &, const TieInDataSource &) = default;

private:
    struct Record;
    enum class Author { Designer, Code, Player };

    template <class T> static engine::Value loose(T value) {
        if constexpr (std::is_convertible_v<T, engine::Value>)
            return value;
        else if constexpr (std::is_convertible_v<T, engine::Ref<engine::Object>>)
            return engine::Ref<engine::Object>(value);
        else if constexpr (std::is_invocable_v<T>)
            return [action = std::function<void()>(std::move(value))](const engine::Value &) { action(); };
        else
            return engine::Value::of(std::move(value));
    }
    void setOverride(std::string_view key, engine::Value value);
    std::pair<engine::Value, Author> find(std::string_view key) const;

    std::shared_ptr<Record> _record;
};
