/*
 * Keeps a tab in one of six states, each a place in the strip joined with active or inactive.
 * `process` takes the state from the data, and `setActive` later changes only the active half, so
 * the place is kept.
 */
#include "shop/cells/ChickletShopTab.h"

#include "engine/object/Register.h"

REGISTER(ChickletShopTab, TabControl::Tab) {
    method("tapTab", &ChickletShopTab::tapTab);
    state<StateLeftActive>("StateLeftActive");
    state<StateLeftInactive>("StateLeftInactive");
    state<StateCentreActive>("StateCentreActive");
    state<StateCentreInactive>("StateCentreInactive");
    state<StateRightActive>("StateRightActive");
    state<StateRightInactive>("StateRightInactive");
}

TieInDataSource ChickletShopTab::process(TieInDataSource data) {
    if (data.hasColumn("state"))
        toStateByName(data.getString("state"));
    return data;
}

// Acts only from the opposite state of the same place. So at most one of the three calls in
// `setActive` has an effect, and repeating it changes nothing.
template <class Active, class Inactive> void ChickletShopTab::switchBetween(bool active) {
    if (active && isIn<Inactive>())
        toState<Active>();
    else if (!active && isIn<Active>())
        toState<Inactive>();
}

void ChickletShopTab::setActive(bool active) {
    switchBetween<StateLeftActive, StateLeftInactive>(active);
    switchBetween<StateCentreActive, StateCentreInactive>(active);
    switchBetween<StateRightActive, StateRightInactive>(active);
}
