#pragma once

#include "data/tables/TypeTable.h"
#include "engine/object/Component.h"
#include "ui/binding/ITieInReceiver.h"

#include <unordered_set>

class MonoTray;

// Fills the `MonoTray` on its object without any code of the screen: from a game table, or from a row set of the player
// or the player's club, filtered and sorted. With both `_listenFor…` fields it follows the row set: new rows get
// a cell, changed ones are shown anew, deleted ones lose theirs. A row that stops passing the filters keeps its cell.
//
//     <MonoTrayFiller _fillType="RowSet" _tableName="power_ups" _sortColumn="amount" _listenForUpdates="true">
//         <_whereFilters><WhereFilter _column="amount" _operator="GreaterThan" _value="0"/></_whereFilters>
//     </MonoTrayFiller>
class MonoTrayFiller : public engine::Component, public ITieInReceiver {
    REGISTERED;

public:
    enum class FillType { TypeTable, RowSet };
    enum class RowSetObject { User, Alliance };

    // One condition on a column.
    class WhereFilter : public engine::Registered {
        REGISTERED;

    public:
        WhereFilter() = default;
        WhereFilter(std::string column, MarrowenRowSet::Operator op, std::string value)
            : _column(std::move(column)), _operator(op), _value(std::move(value)) {}

        std::shared_ptr<MarrowenRowSet> apply(const MarrowenRowSet &rowSet) const;
        // Compares numbers when the value is a whole number, otherwise texts.
        std::shared_ptr<TypeTable> apply(const TypeTable &typeTable) const;
        bool test(const MarrowenRow &row) const;

    private:
        engine::Value operand() const;

        std::string _column;
        MarrowenRowSet::Operator _operator = MarrowenRowSet::Equals;
        std::string _value; // for In and NotIn several, with "," between them
    };

    // The rows of a game table that pass all filters, sorted unless the column is empty; none for a missing table.
    static std::vector<TypeTable::Row> SelectRows(std::string_view tableName, const std::vector<WhereFilter> &filters,
                                                  std::string_view sortColumn, bool descending);

    void fill();
    // Every cell can read the parameters too; they go before the row's display content.
    void fillWithType(const engine::Value &parameters = {});
    void fillWithRowset();
    // Takes its settings from a map and fills; filters and cells are added to those that are there.
    //
    //     {"_fill_type": "TypeTable", "_type_table": "power_ups", "_wheres": [["active", "=", 1]],
    //      "_chicklets": [{"_prefab": "chicklet/chickletHeader", "title": "…", "_index": 0}]}
    //     {"_fill_type": "RowSet", "_rowset_object": "Alliance"}
    void process(const engine::Value &payload) override;

    void created() override;

private:
    using Row = MarrowenRowSet::Row;

    MonoTray &tray() const;
    std::shared_ptr<MarrowenRowSet> findRowSet() const;
    bool tracksUpdates() const { return _listenForUpdates && !_whereFilters.empty(); }
    void onAdd(const Row &row);
    void onUpdate(const Row &row);
    void followRow(const engine::Ref<engine::SceneObject> &cell);
    void addFilters(const engine::ValueList &wheres);
    void addExtraCells(const engine::ValueList &cells);

    bool playOnAwake = true;
    bool waitOneFrame = false; // before the first fill
    FillType _fillType = FillType::TypeTable;
    RowSetObject _rowSetObject = RowSetObject::User;
    std::string _tableName; // or the row set's
    std::vector<WhereFilter> _whereFilters;
    bool _listenForRecords = false; // new rows get a cell, and deleted ones lose theirs
    bool _listenForUpdates = false; // rows that come to pass the filters get one, and cells are filled again
    bool _lazyFill = false;
    std::string _sortColumn;
    bool _sortDescending = false;
    bool _SetUpdateAsFirst = false; // those later cells go to the front

    std::unordered_set<Row> _updateTracker; // the rows that have a cell
    engine::Subscription _rowSet;
    engine::Subscription _rowSetUpdate;
    engine::Subscription _newCells;
    bool waited = false;
};
