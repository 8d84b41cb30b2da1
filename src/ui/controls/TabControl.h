#pragma once

#include "engine/object/BoundEvent.h"
#include "ui/lists/MonoChicklet.h"
#include "ui/lists/MonoTrayFiller.h"

using TabControlDispatch = engine::BoundEvent<int>;

// A strip of tabs, one of which is selected. A tab is a cell whose data has an "id". The tabs stand in the template,
// come from a game table, or are filled in by the screen. With `_autoStateChange`, a selection takes the nearest state
// machine here or above to the state that the tab names as "tab_state":
//
//     <use template="ui/tabs" switchesState="true">
//         <use template="ui/tab" id="1" state="StateCoins" icon="icons/coin" label="@COINS"/>
//         <use template="ui/tab" id="2" state="StateGems" icon="icons/gem" label="@GEMS"/>
//     </use>
class TabControl : public engine::Component {
    REGISTERED;

public:
    enum class FillControl { Manual, TypeTable, Prefilled };

    // A component that shows whether its tab is selected.
    class ITab {
    public:
        virtual void setActive(bool active) = 0;

    protected:
        ~ITab() = default;
    };
    class Tab;

    // Both add tabs with the `MonoTray` on or below this object, then select `desiredId`. A row with a "req_ml" that
    // the player can't afford is left out.
    void fillWith(const std::vector<std::shared_ptr<TypeRow>> &rows);
    void fillWith(const std::vector<engine::ValueMap> &dictionaries);

    void selectById(int id); // an id that no tab has waits for the next fill
    void selectTab(int index);
    void select(engine::Ref<ITab> target); // null selects none
    bool containsTabWithId(int id) const { return tabWithId(id).exists(); }

    void created() override;
    void started() override;

    std::optional<int> desiredId;
    // With the tab's id: first the old one is deselected, then the new one selected. Nothing for the same tab again.
    engine::Event<int> onTabSelected;
    engine::Event<int> onTabDeselected;

private:
    void addTabs(const std::vector<TieInDataSource> &dataSources);
    engine::Ref<ITab> tabWithId(int id) const;

    FillControl _fillControl = FillControl::Manual;
    std::string _fillTypeTable;
    std::vector<MonoTrayFiller::WhereFilter> _whereFilters;
    std::string _sortColumn;
    bool _sortDescending = false;
    int _defaultTabId = 1;
    int _prefillDefaultTab = 1;
    bool _autoStateChange = false;
    TabControlDispatch _onTabSelected;
    TabControlDispatch _onTabDeselected;

    std::vector<engine::Ref<ITab>> _tabs;
    engine::Ref<ITab> _active;
};

// The base of tabs: a class that derives from it says how it looks in `setActive`, and binds its tap to `request`.
// `ChickletTab` is the one of the kit.
class TabControl::Tab : public MonoChicklet, public TabControl::ITab {
    REGISTERED;

public:
    void setActive(bool) override {}
    void request(); // asks the strip above it to select it

protected:
    void onCreation() override;

private:
    // A tab that stands in the template gives itself its data.
    bool _isPrefilled = false;
    int _prefillId = 1;
    std::string _prefillAutoState;
};
