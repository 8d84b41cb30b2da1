#pragma once

#include "engine/base/Event.h"

#include <memory>

// The base of everything that goes through states and isn't on the screen. Each state is a class of its own, made anew
// for every stay.
class StateMachine {
public:
    class State : public std::enable_shared_from_this<State> {
    public:
        virtual ~State() = default;
        virtual void enter() {}
        virtual void exit() { _exited = true; }

        // What a state waited for may come after it was left.
        bool exited() const { return _exited; }

    protected:
        template <class Machine> Machine &machine() const { return dynamic_cast<Machine &>(*_machine); }
        template <class T> std::shared_ptr<T> toState() { return _machine->toState<T>(); }

    private:
        friend class StateMachine;

        bool _exited = false;
        StateMachine *_machine = nullptr; // none once it is disposed
    };
    using StateRef = std::shared_ptr<State>;

    StateMachine() = default;
    StateMachine(const StateMachine &) = delete;
    StateMachine &operator=(const StateMachine &) = delete;
    virtual ~StateMachine();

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
