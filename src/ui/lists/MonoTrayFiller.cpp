/*
 * Fills the tray on the same object with the rows of a game table or of a row set, narrowed by
 * filters and optionally sorted. `fill` works from the registered fields, while `process` first
 * overrides them from a payload and can add extra cells afterwards. A row set can also be followed
 * after the fill: listeners on the set bring in new rows, and listeners on each cell's row refresh
 * or drop that cell. `_updateTracker` remembers the rows already taken in, so that an update
 * doesn't give one of them a second cell. The listeners are attached before the tray is filled,
 * because cells are hooked up as the tray reports them.
 */
#include "ui/lists/MonoTrayFiller.h"

#include "core/contexts/Game.h"
#include "core/reporting/Logging.h"
#include "core/values/Conversion.h"
#include "data/player/User.h"
#include "data/rows/MarrowenAuthorityServer.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Register.h"
#include "engine/value/Unicode.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/lists/LazyFiller.h"

using namespace engine;
using Operator = MarrowenRowSet::Operator;

REGISTER(MonoTrayFiller, Component) {
    field("playOnAwake", &MonoTrayFiller::playOnAwake);
    field("waitOneFrame", &MonoTrayFiller::waitOneFrame);
    field("_fillType", &MonoTrayFiller::_fillType);
    field("_rowSetObject", &MonoTrayFiller::_rowSetObject);
    field("_tableName", &MonoTrayFiller::_tableName);
    field("_whereFilters", &MonoTrayFiller::_whereFilters);
    field("_listenForRecords", &MonoTrayFiller::_listenForRecords);
    field("_listenForUpdates", &MonoTrayFiller::_listenForUpdates);
    field("_lazyFill", &MonoTrayFiller::_lazyFill);
    field("_sortColumn", &MonoTrayFiller::_sortColumn);
    field("_sortDescending", &MonoTrayFiller::_sortDescending);
    field("_SetUpdateAsFirst", &MonoTrayFiller::_SetUpdateAsFirst);
    method("fill", &MonoTrayFiller::fill);
}

REGISTER(MonoTrayFiller::WhereFilter, Registered) {
    field("_column", &WhereFilter::_column);
    field("_operator", &WhereFilter::_operator);
    field("_value", &WhereFilter::_value);
}

namespace {

// In the order of `MarrowenRowSet::Operator`.
constexpr std::array<std::string_view, 8> operatorSigns{"=", "!=", ">", "<", ">=", "<=", "in", "notin"};

// Tries the sign first, then the enum's exact name or its number: ">=" stands at place 4, so "4"
// means the same. Text that matches nothing counts as `Equals`.
Operator readOperator(std::string_view text) {
    if (const auto sign = std::ranges::find(operatorSigns, text); sign != operatorSigns.end())
        return Operator(sign - operatorSigns.begin());
    for (std::size_t number = 0; number < operatorSigns.size(); ++number)
        if (text == enumName(Operator(number)) || text == std::to_string(number))
            return Operator(number);
    return Operator::Equals;
}

// Whether a value names the member, in any letter case or by its number.
template <Enumeration E> bool names(const Value &value, E member) {
    const std::string text = unicode::lowerAscii(convert::toText(value));
    return text == unicode::lowerAscii(enumName(member)) || convert::parseInteger(text) == int(member);
}

} // namespace

void MonoTrayFiller::created() {
    if (playOnAwake)
        fill();
}

MonoTray &MonoTrayFiller::tray() const {
    return *object().component<MonoTray>();
}

void MonoTrayFiller::fill() {
    // The first call only sets `waited` and postpones itself by a frame; the repeated call finds
    // it set and goes on to fill. Later calls fill at once. The `Ref` is tested because the filler
    // may be gone by then.
    if (waitOneFrame && !std::exchange(waited, true))
        Game::WaitOneFrame([filler = Ref(this)] {
            if (filler)
                filler->fill();
        });
    else if (_fillType == FillType::RowSet)
        fillWithRowset();
    else
        fillWithType();
}

// --- From a game table ---

std::vector<TypeTable::Row> MonoTrayFiller::SelectRows(std::string_view tableName,
                                                       const std::vector<WhereFilter> &filters,
                                                       std::string_view sortColumn, bool descending) {
    // Each filter narrows the result of the one before, so a row has to pass them all. An unknown
    // table gives no rows.
    std::shared_ptr<TypeTable> table = TypeSelect::Select(tableName);
    if (!table)
        return {};
    for (const WhereFilter &filter : filters)
        table = filter.apply(*table);
    return sortColumn.empty() ? table->rows() : table->sort(sortColumn, descending);
}

void MonoTrayFiller::fillWithType(const Value &parameters) {
    MonoTray::DataSources dataSources;
    for (const auto &row : SelectRows(_tableName, _whereFilters, _sortColumn, _sortDescending)) {
        TieInDataSource &dataSource = dataSources.emplace_back(row);
        // `fill` passes no map, so its rows go in unchanged. `process` passes its whole payload,
        // which every cell then finds in its data beside the row.
        if (parameters.isMap()) {
            dataSource.merge(ValueMap(), true); // a row without display content would adopt the map that all share
            dataSource.merge(parameters, true);
        }
    }
    if (_lazyFill)
        MonoTray::LazyFiller(&tray()).fillWith(dataSources).fill();
    else
        tray().fillWith(dataSources);
}

// --- From a row set ---

std::shared_ptr<MarrowenRowSet> MonoTrayFiller::findRowSet() const {
    const auto me = Game::Me();
    if (!me)
        return nullptr;
    if (_rowSetObject == RowSetObject::User)
        return (*me)[_tableName];
    // The number 0 means that the player has no alliance. The null returned then makes
    // `fillWithRowset` stop before it attaches a listener.
    if (const int club = me->getInt("alliance"); club != 0)
        return (*MarrowenAuthorityServer::Singleton().get(std::to_string(club), "alliance"))[_tableName];
    log::error("You are not member of alliance");
    return nullptr;
}

void MonoTrayFiller::fillWithRowset() {
    std::shared_ptr<MarrowenRowSet> rowSet = findRowSet();
    if (!rowSet)
        return;
    // Both listeners go on the whole set, before the filters below replace `rowSet` with a
    // narrowed one. That is why `onAdd` has to test the filters itself.
    if (_listenForRecords)
        _rowSet = rowSet->onAdd.add(this, [this](const Row &row) { onAdd(row); });
    if (tracksUpdates())
        _rowSetUpdate = rowSet->onUpdate.add(this, [this](const Row &row) { onUpdate(row); });
    // Has to be in place before the fill, or the cells made at once would miss `followRow`.
    _newCells = tray().OnAdd.add(this, [this](const MonoTray::Item &cell) { followRow(cell); });
    // Rows left over from an emptied tray would count as present, and their updates would no
    // longer bring a cell. While a fill is running, having no children doesn't mean that the tray
    // was emptied.
    if (tray().cellParent().childCount() == 0 && !tray().filling()) // it was emptied since the last fill
        _updateTracker.clear();

    for (const WhereFilter &filter : _whereFilters)
        rowSet = filter.apply(*rowSet);
    const auto rows = _sortColumn.empty() ? rowSet->rows() : rowSet->sort(_sortColumn, _sortDescending);
    // Takes in every row of the fill, even one whose cell a lazy fill has yet to make; otherwise
    // an update in the meantime would add a second cell.
    if (tracksUpdates())
        _updateTracker.insert(rows.begin(), rows.end());
    if (_lazyFill)
        MonoTray::LazyFiller(&tray()).fillWith(rows).fill();
    else
        tray().fillWith(rows);
}

// The new cell goes to the end, or to the front with `_SetUpdateAsFirst`; the sort column has no
// effect here. Without filters every row passes.
void MonoTrayFiller::onAdd(const Row &row) {
    if (!std::ranges::all_of(_whereFilters, [&](const WhereFilter &filter) { return filter.test(*row); }))
        return;
    if (tracksUpdates())
        _updateTracker.insert(row);
    if (const auto item = tray().addDefaultChicklet(row); item && _SetUpdateAsFirst)
        item->setSiblingIndex(0);
}

// Gives a cell to a row that the filters left out earlier: with the filter state = open, a row
// that changes from closed to open appears now. A tracked row keeps its cell even if it no longer
// passes.
void MonoTrayFiller::onUpdate(const Row &row) {
    if (!_updateTracker.contains(row))
        onAdd(row);
}

// Runs for every cell that the tray reports, including those that other code adds. Cells without a
// dispatcher or without a row behind their data are left alone.
void MonoTrayFiller::followRow(const MonoTray::Item &cell) {
    const auto dispatcher = cell ? cell->component<TieInDispatcher>() : nullptr;
    const Row row = dispatcher && dispatcher->lastDataSource() ? dispatcher->lastDataSource()->marrowenRow() : nullptr;
    if (!row)
        return;
    if (_listenForUpdates)
        dispatcher->listen(row->onUpdate, [dispatcher](const Row &) { dispatcher->redispatch(); });
    if (!_listenForRecords)
        return;
    // `remove` only takes the cell out of the tray, so it is destroyed here as well. Tray and cell
    // are tested separately, as either may be gone when the row is deleted.
    const auto dropCell = [tray = Ref(&tray()), cell](const Row &) {
        if (tray)
            tray->remove(cell);
        if (cell)
            cell->destroy();
    };
    // A row deleted before its cell existed won't announce its deletion again, so its absence from
    // its own set is checked instead of waiting for the event.
    if (_lazyFill && std::ranges::count(row->rowSet().rows(), row) == 0) // while it waited for its block of a lazy fill
        dropCell(row);
    else
        dispatcher->listen(row->onBeforeDelete, dropCell);
}

// --- From a payload ---

void MonoTrayFiller::process(const Value &payload) {
    if (!payload.isMap())
        return;
    // Settings that the payload lacks keep their present values. A fill type that doesn't name
    // `RowSet` means a game table, and a row set object that doesn't name `Alliance` means the
    // user.
    const ValueMap settings = payload.map();
    if (settings.has("_fill_type"))
        _fillType = names(settings["_fill_type"], FillType::RowSet) ? FillType::RowSet : FillType::TypeTable;
    // These join the filters that are already there, and must do so before the fill that uses
    // them.
    addFilters(settings["_wheres"].list());

    if (_fillType == FillType::RowSet) {
        if (settings.has("_rowset_object"))
            _rowSetObject =
                names(settings["_rowset_object"], RowSetObject::Alliance) ? RowSetObject::Alliance : RowSetObject::User;
        fillWithRowset();
    } else if (settings.has("_type_table")) {
        // Only a table fill takes its name from the payload; a row set fill uses the `_tableName`
        // already set.
        _tableName = convert::toText(settings["_type_table"]);
        fillWithType(payload);
    } else {
        return Helpers::Log("MonoTrayFiller error _type_table expected.");
    }
    // Comes after the fill, so that `_index` can place a cell among those already made.
    addExtraCells(settings["_chicklets"].list());
}

// An entry such as ["level", ">=", "10"] becomes one filter. Entries with fewer than three parts
// are skipped, and parts beyond the third are ignored.
void MonoTrayFiller::addFilters(const ValueList &wheres) {
    for (const Value &where : wheres)
        if (const ValueList parts = where.list(); parts.size() >= 3)
            _whereFilters.emplace_back(convert::toText(parts[0]), readOperator(convert::toText(parts[1])),
                                       convert::toText(parts[2]));
}

// Cells are placed one by one, so of two with `_index` 0 the later one ends up in front. Without
// `_index` a cell stays at the end.
void MonoTrayFiller::addExtraCells(const ValueList &cells) {
    for (const Value &cell : cells)
        if (const auto item = cell.isMap() ? tray().addDefaultChicklet(cell.map()) : nullptr)
            if (cell.map().has("_index"))
                item->setSiblingIndex(std::size_t(Helpers::ToInt32(cell["_index"])));
}

// --- Filters ---

std::shared_ptr<MarrowenRowSet> MonoTrayFiller::WhereFilter::apply(const MarrowenRowSet &rowSet) const {
    return rowSet.where(_column, _operator, operand());
}

std::shared_ptr<TypeTable> MonoTrayFiller::WhereFilter::apply(const TypeTable &typeTable) const {
    // A whole number goes to the table as a number along with the operator's sign. For `In` and
    // `NotIn` even a lone "5" stays text, as it is a list with one member.
    const auto number = convert::parseInteger(_value);
    if (number && _operator != Operator::In && _operator != Operator::NotIn)
        return typeTable.where(_column, operatorSigns.at(_operator), *number);
    return typeTable.where(_column, _operator, _value);
}

// Uses the same operand as `apply` on a row set, so that a row arriving later is judged like those
// of the fill.
bool MonoTrayFiller::WhereFilter::test(const MarrowenRow &row) const {
    return MarrowenRowSet::test(row[_column], _operator, operand());
}

// Row sets look for members in a list.
Value MonoTrayFiller::WhereFilter::operand() const {
    // Other operators get the text whole, commas included. For `In` and `NotIn`, "3,5,8" becomes a
    // list of the texts "3", "5" and "8".
    if (_operator != Operator::In && _operator != Operator::NotIn)
        return _value;
    ValueList members;
    for (const std::string_view member : splitFieldText(_value, ','))
        members.add(member);
    return members;
}
