/*
 * Keeps a list of tabs and moves one selection among them. The tabs are found below the object or
 * made as cells of a `MonoTray`, and a tab's id and state name are read from the data last
 * dispatched to it. Selecting by id, by index or by a tap all end in `select`, which tells
 * listeners, updates the tabs and may then switch a state machine. `desiredId` outlives a fill, so
 * an id asked for early is selected once a tab with it is added.
 */
#include "ui/controls/TabControl.h"

#include "data/markup/MarrowenMLNode.h"
#include "engine/object/Register.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/lists/MonoTray.h"

using namespace engine;

REGISTER(TabControl, Component) {
    field("_fillControl", &TabControl::_fillControl);
    field("_fillTypeTable", &TabControl::_fillTypeTable);
    field("_whereFilters", &TabControl::_whereFilters);
    field("_sortColumn", &TabControl::_sortColumn);
    field("_sortDescending", &TabControl::_sortDescending);
    field("_defaultTabId", &TabControl::_defaultTabId);
    field("_prefillDefaultTab", &TabControl::_prefillDefaultTab);
    field("_autoStateChange", &TabControl::_autoStateChange);
    field("_onTabSelected", &TabControl::_onTabSelected);
    field("_onTabDeselected", &TabControl::_onTabDeselected);
    method("selectById", &TabControl::selectById);
    method("selectTab", &TabControl::selectTab);
}

REGISTER(TabControl::Tab, MonoChicklet) {
    field("_isPrefilled", &Tab::_isPrefilled);
    field("_prefillId", &Tab::_prefillId);
    field("_prefillAutoState", &Tab::_prefillAutoState);
    method("request", &Tab::request);
}

namespace {

// `ITab` isn't itself a `Component`, so the cast goes across to the other base of the same object.
// It throws `std::bad_cast` for an `ITab` that isn't a component too. A tab without a dispatcher,
// or one that has been given no data yet, yields an empty source.
TieInDataSource dataOf(TabControl::ITab &tab) {
    const auto dispatcher = dynamic_cast<Component &>(tab).object().component<TieInDispatcher>();
    return dispatcher ? dispatcher->lastDataSource().value_or(TieInDataSource()) : TieInDataSource();
}

// A row without the column, or with a null requirement in it, counts as offered.
bool isOffered(const TypeRow &row) {
    const auto requirement = row.hasColumn("req_ml") ? row.getMML("req_ml") : nullptr;
    return !requirement || requirement->canAfford();
}

} // namespace

// Set here and not in `started`, so that a value written to `desiredId` between the two isn't
// overwritten by the default.
void TabControl::created() {
    desiredId = _defaultTabId;
}

// `Manual` does nothing here: its tabs come from a later call to `fillWith`. For `Prefilled`,
// `_prefillDefaultTab` replaces the `desiredId` that `created` took from `_defaultTabId`.
void TabControl::started() {
    if (_fillControl == FillControl::Prefilled) {
        _tabs = object().componentsBelow<ITab>();
        selectById(_prefillDefaultTab);
    } else if (_fillControl == FillControl::TypeTable) {
        fillWith(MonoTrayFiller::SelectRows(_fillTypeTable, _whereFilters, _sortColumn, _sortDescending));
    }
}

void TabControl::fillWith(const std::vector<std::shared_ptr<TypeRow>> &rows) {
    std::vector<TieInDataSource> offered;
    for (const auto &row : rows)
        if (isOffered(*row))
            offered.emplace_back(row);
    addTabs(offered);
}

void TabControl::fillWith(const std::vector<ValueMap> &dictionaries) {
    addTabs({dictionaries.begin(), dictionaries.end()});
}

void TabControl::addTabs(const std::vector<TieInDataSource> &dataSources) {
    std::erase(_tabs, nullptr); // the list may have been cleared
    const auto tray = object().componentBelow<MonoTray>();
    for (const TieInDataSource &dataSource : dataSources)
        if (const auto cell = tray->addDefaultChicklet(dataSource); cell && cell->component<ITab>())
            _tabs.push_back(cell->component<ITab>());
    // This runs after each fill. With tabs 1 and 2 and a `desiredId` of 5 the selection stays as
    // it is; a later fill that adds 5 selects it. If the tab is selected already, `select` returns
    // at once and no event is raised.
    if (desiredId)
        selectById(*desiredId);
}

// With duplicate ids the first tab in the list wins.
Ref<TabControl::ITab> TabControl::tabWithId(int id) const {
    for (const Ref<ITab> &tab : _tabs)
        if (tab && dataOf(*tab).getInt("id") == id)
            return tab;
    return nullptr;
}

void TabControl::selectById(int id) {
    desiredId = id;
    if (const auto tab = tabWithId(id))
        select(tab);
}

// A negative index becomes a huge `std::size_t` and so fails the same test as one past the end:
// with three tabs, -1 and 3 both do nothing. `desiredId` isn't changed, so a later fill selects by
// the id recorded before.
void TabControl::selectTab(int index) {
    if (std::size_t(index) < _tabs.size())
        select(_tabs[std::size_t(index)]);
}

// The order matters to listeners: the old tab's events come while `_active` is still the old tab,
// the new tab's events once `_active` and the looks of the tabs are up to date.
void TabControl::select(Ref<ITab> target) {
    if (target == _active)
        return;
    if (_active) {
        const int id = dataOf(*_active).getInt("id");
        onTabDeselected.raise(id);
        _onTabDeselected.raise(id);
    }
    // Goes through a copy, so a `setActive` that leads to a change of `_tabs` can't invalidate the
    // loop.
    for (const Ref<ITab> &tab : std::vector(_tabs))
        if (tab)
            tab->setActive(tab == target);
    _active = target;
    if (!target)
        return;

    const TieInDataSource data = dataOf(*target);
    onTabSelected.raise(data.getInt("id"));
    _onTabSelected.raise(data.getInt("id"));
    // For a tab with `_prefillId` 2 and `_prefillAutoState` "StateGems", the events carry 2 and
    // the state machine goes to "StateGems". An empty name leaves the state alone.
    const std::string stateName = _autoStateChange && data.hasColumn("tab_state") ? data.getString("tab_state") : "";
    if (const auto screen = object().componentAbove<MonoStateMachine>(); screen && !stateName.empty())
        if (_active == target) // a listener may have gone on to another tab
            screen->toStateByName(stateName);
}

void TabControl::Tab::onCreation() {
    MonoChicklet::onCreation();
    // Sends itself the same two columns that a filled cell would have, so `dataOf` reads both
    // kinds of tab alike.
    if (const auto dispatcher = object().component<TieInDispatcher>(); dispatcher && _isPrefilled)
        dispatcher->dispatch(ValueMap{{"id", _prefillId}, {"tab_state", _prefillAutoState}});
}

// Without a `TabControl` above, a tap does nothing.
void TabControl::Tab::request() {
    if (const auto control = object().componentAbove<TabControl>())
        control->select(Ref<Tab>(this));
}
