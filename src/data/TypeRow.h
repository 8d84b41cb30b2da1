#pragma once

#include "engine/base/Name.h"
#include "engine/draw/Sprite.h"
#include "engine/value/Enum.h"
#include "engine/value/ValueMap.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

class MarrowenMLNode;
class MarrowenObject;
class TypeTable;

// One row of a game table. Lookup cells and localised cells are resolved before they are read; a missing column reads
// as 0, the empty text or none.
class TypeRow : public std::enable_shared_from_this<TypeRow> {
public:
    TypeRow(engine::Name table, engine::ValueMap cells) : _cells(std::move(cells)), _table(table) {}

    int id() const { return getInt("id"); }
    std::string_view tableName() const { return _table.text(); }
    std::shared_ptr<TypeTable> table() const;
    const engine::ValueMap &cells() const { return _cells; }
    // The cell as it stands, unresolved; none when absent.
    engine::Value operator[](std::string_view column) const { return _cells[column]; }

    bool hasColumn(std::string_view column) const { return _cells.has(column); }
    engine::Value getRaw(std::string_view column) const;
    int getInt(std::string_view column) const;
    std::int64_t getInt64(std::string_view column) const;
    float getFloat(std::string_view column) const;
    std::string getString(std::string_view column) const;
    engine::Value getJson(std::string_view column) const;
    engine::Value getJsonList(std::string_view column) const;       // a list or none
    engine::Value getJsonDictionary(std::string_view column) const; // a map or none
    engine::Ref<engine::Sprite> getSprite(std::string_view column) const;
    std::shared_ptr<MarrowenMLNode> getMML(std::string_view column, int level = 1,
                                           const std::shared_ptr<MarrowenObject> &who = nullptr) const;
    template <engine::Enumeration E> E getEnum(std::string_view column) const {
        return engine::parseEnum<E>(cellText(column)).value_or(E{});
    }
    // The cell without its lookup, as an engine::Value, an int, a float, a text in the device's language, or an
    // expression.
    template <class T> T get(std::string_view column) const;
    double runFunction(std::string_view column, double level) const;

    std::shared_ptr<TypeRow> next() const;
    std::shared_ptr<TypeRow> prev() const;

    // Replaces cells for a test group; gives back what was there. The table's own data stays as it came.
    engine::ValueMap setOverrides(const engine::ValueMap &cells);

private:
    std::string cellText(std::string_view column) const;

    engine::ValueMap _cells;
    engine::Name _table;
};

template <> engine::Value TypeRow::get<engine::Value>(std::string_view column) const;
template <> int TypeRow::get<int>(std::string_view column) const;
template <> float TypeRow::get<float>(std::string_view column) const;
template <> std::string TypeRow::get<std::string>(std::string_view column) const;
template <>
std::shared_ptr<MarrowenMLNode> TypeRow::get<std::shared_ptr<MarrowenMLNode>>(std::string_view column) const;
