#pragma once

#include "engine/base/Event.h"
#include "engine/object/Ref.h"

#include <memory>

// The base of everything that goes through states and isn't on the screen. Each state is a class of its own, made anew
// for every stay. Whoever made the machine owns it; callbacks may name it as theirs and end with it.
class StateMachine : public engine::Object {
public:
    class State;
    template <class Machine> class ParentState;
    using StateRef = std::shared_ptr<State>;

    ~StateMachine() override { retire(); }

    // Leaves the current state and enters the new one, which may itself move on at once.
    virtual StateRef toState(StateRef newState);
    template <class T> std::shared_ptr<T> toState() {
        const auto made = std::make_shared<T>();
        toState(StateRef(made));
        return made;
    }
    const StateRef &state() const { return _state; }
    // Leaves the state without an event.
    virtual void dispose();

    engine::Event<StateRef, StateRef> onStateChanged; // the new one and the old

private:
    StateRef _state;
};

// The base of the states. The callbacks of one end when it is left; one that names no owner asks `exited`.
class StateMachine::State : public engine::Expiring, public std::enable_shared_from_this<State> {
public:
    virtual ~State() = default;
    virtual void enter() {}
    virtual void exit() {} // it counts as left by now: callbacks made here name another owner

    bool exited() const { return _exited; }
    bool expired() const final { return _exited || !_machine; }

protected:
    // Both throw once the machine is disposed or has gone.
    template <class Machine> Machine &machine() const { return dynamic_cast<Machine &>(*_machine); }
    template <class T> std::shared_ptr<T> toState() { return _machine->toState<T>(); }
    virtual void setMachine(const engine::Ref<StateMachine> &machine) { _machine = machine; }

private:
    friend class StateMachine;

    void leave();

    bool _exited = false;
    engine::Ref<StateMachine> _machine; // none once it is disposed
};

// A state that knows its machine by its class: `struct StateReady : ParentState<PublishingIAP>`.
template <class Machine> class StateMachine::ParentState : public State {
protected:
    void setMachine(const engine::Ref<StateMachine> &machine) override {
        State::setMachine(machine);
        if (machine)
            _m = &dynamic_cast<Machine &>(*machine);
    }

    engine::Ref<Machine> _m; // for as long as the machine lives, also after it was disposed
};
