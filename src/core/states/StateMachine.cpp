#include "core/states/StateMachine.h"

#include "engine/object/Waiting.h"

StateMachine::StateRef StateMachine::toState(StateRef newState) {
    const engine::Ref<StateMachine> self = this; // a state may have its owner drop the machine
    const StateRef old = _state;
    if (old)
        old->leave();
    if (!self)
        return newState;
    _state = newState;
    newState->setMachine(this);
    newState->enter();
    if (self)
        onStateChanged.raise(StateRef(_state), old); // a copy: a handler may lead on to the next
    return newState;
}

void StateMachine::dispose() {
    if (const StateRef last = std::exchange(_state, nullptr)) {
        last->leave();
        last->setMachine(nullptr);
    }
}

void StateMachine::State::leave() {
    _exited = true;
    exit();
    engine::nextFrame([self = shared_from_this()] {}); // it may be in the middle of a function that led here
}
