/*
 * Hands a machine over from one state to the next, and lets go of the last one at the end.
 */
#include "core/StateMachine.h"

StateMachine::StateRef StateMachine::toState(StateRef newState) {
    const StateRef old = _state;
    if (old)
        old->exit();
    // Stored before enter() runs, since enter() may call toState() again, which must then leave
    // this state and not the old one.
    _state = newState;
    newState->_machine = this;
    newState->enter();
    onStateChanged.raise(_state, old);
    return newState;
}

void StateMachine::dispose() {
    if (const StateRef last = std::exchange(_state, nullptr)) {
        last->exit();
        last->_machine = nullptr;
    }
}
