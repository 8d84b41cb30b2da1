/*
 * Switches a tab between two states and recolours its label, if there is one, to match.
 */
#include "ui/controls/ChickletTab.h"

#include "engine/object/Register.h"

REGISTER(ChickletTab, TabControl::Tab) {
    field("_label", &ChickletTab::_label);
    field("_activeColour", &ChickletTab::_activeColour);
    field("_inactiveColour", &ChickletTab::_inactiveColour);
    state<StateActive>("StateActive");
    state<StateInactive>("StateInactive");
}

void ChickletTab::onCreation() {
    Tab::onCreation();
    // A tab begins inactive, so that its state and label colour agree before one is chosen.
    setActive(false);
}

void ChickletTab::setActive(bool active) {
    if (active)
        toState<StateActive>();
    else
        toState<StateInactive>();
    if (_label)
        _label->setColour(active ? _activeColour : _inactiveColour);
}
