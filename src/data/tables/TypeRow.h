#pragma once

#include "data/rows/Reading.h"
#include "data/tables/ListOrNone.h"
#include "engine/base/Name.h"
#include "engine/draw/Colour.h"
#include "engine/draw/Sprite.h"
#include "engine/value/Enum.h"
#include "engine/value/ValueMap.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {
class SceneObject;
}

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
    ListOrNone getJsonList(std::string_view column) const;
    engine::Value getJsonDictionary(std::string_view column) const; // a map or none
    engine::Ref<engine::Sprite> getSprite(std::string_view column) const;
    std::shared_ptr<MarrowenMLNode> getMML(std::string_view column, int level = 1,
                                           const std::shared_ptr<MarrowenObject> &who = nullptr) const;
    template <engine::Enumeration E> E getEnum(std::string_view column) const { return reading::as<E>(_cells[column]); }
    // The cell without its lookup, as whatever `reading::as` knows or one of the types below. A text is in the device's
    // language; a picture and a screen object are made from their source.
    template <class T> T get(std::string_view column) const { return reading::as<T>(expected(column)); }
    double runFunction(std::string_view column, double level) const;

    // The neighbours by id, round the ends, in the table as it is now: also for a row kept across a reload.
    std::shared_ptr<TypeRow> next() const;
    std::shared_ptr<TypeRow> prev() const;

    // Replaces cells for a test group; gives back what was there. The table's own data stays as it came.
    engine::ValueMap setOverrides(const engine::ValueMap &cells);

private:
    engine::Value expected(std::string_view column) const; // logs one that is missing

    engine::ValueMap _cells;
    engine::Name _table;
};

template <> engine::Colour TypeRow::get<engine::Colour>(std::string_view column) const;
template <> engine::Ref<engine::Sprite> TypeRow::get<engine::Ref<engine::Sprite>>(std::string_view column) const;
template <>
engine::Ref<engine::SceneObject> TypeRow::get<engine::Ref<engine::SceneObject>>(std::string_view column) const;
template <> std::string TypeRow::get<std::string>(std::string_view column) const;
template <>
std::shared_ptr<MarrowenMLNode> TypeRow::get<std::shared_ptr<MarrowenMLNode>>(std::string_view column) const;
