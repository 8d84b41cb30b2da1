/*
 * Stores on or off as the current state of a state machine, and sends each change through
 * `change`, whose parameters tell the entered state whether to raise the event.
 */
#include "ui/controls/ToggleStateButton.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ToggleStateButton, MonoStateMachine) {
    field("onToggleStateChanged", &ToggleStateButton::onToggleStateChanged);
    method("toggle", &ToggleStateButton::toggle);
    method("toggleStateOn", &ToggleStateButton::toggleStateOn);
    method("toggleStateOff", &ToggleStateButton::toggleStateOff);
    method("toggleStateSilent", &ToggleStateButton::toggleStateSilent);
    state<StateOn>("StateOn");
    state<StateOff>("StateOff");
}

// Only the presence of "silent" counts, not its value: a false one would silence the event too.
void ToggleStateButton::ParentState::enter(const ValueMap &parameters) {
    if (!parameters.has("silent"))
        _m->onToggleStateChanged.raise(_m->toggleState(), _m);
}

void ToggleStateButton::started() {
    // A state that was set before the start is kept.
    if (!state())
        toggleStateSilent(false);
}

bool ToggleStateButton::toggleState() const {
    return isIn<StateOn>();
}

void ToggleStateButton::setToggleState(bool on) {
    change(on, {});
}

void ToggleStateButton::toggleStateSilent(bool on) {
    change(on, {{"silent", true}});
}

void ToggleStateButton::change(bool on, const ValueMap &parameters) {
    if (on)
        toState<StateOn>(parameters);
    else
        toState<StateOff>(parameters);
}
