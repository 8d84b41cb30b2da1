#include "core/states/StateMachine.h"

#include "engine/object/Waiting.h"

StateMachine::StateRef StateMachine::toState(StateRef newState) {
    const StateRef old = _state;
    if (old) {
        old->exit();
        engine::nextFrame([old] {}); // it may be in the middle of a function that led here
    }
    _state = newState;
    newState->setMachine(this);
    newState->enter();
    onStateChanged.raise(StateRef(_state), old); // a copy: a handler may lead on to the next
    return newState;
}

void StateMachine::dispose() {
    if (const StateRef last = std::exchange(_state, nullptr)) {
        last->exit();
        last->setMachine(nullptr);
        engine::nextFrame([last] {});
    }
}
