#pragma once

#include "core/states/Hook.h"
#include "engine/object/SceneObject.h"
#include "engine/value/ValueMap.h"

#include <map>
#include <optional>

class TieInDataSource;
class TieInDispatcher;

// The base of every dialog, list cell and piece of a screen that goes through states. Each state is a class nested in
// the machine and made anew for every stay; `REGISTER` lists it as `state<StateIdle>("StateIdle")`. Of the objects in
// `_stateObjects` only the one named like the current state is shown.
class MonoStateMachine : public engine::Component {
    REGISTERED;

public:
    class MonoState;
    template <class Machine> class ParentState;
    using StateRef = std::shared_ptr<MonoState>;
    using StateClass = const engine::ClassInfo *;
    using Object = engine::Ref<engine::SceneObject>;

    ~MonoStateMachine() override;

    // Leaves the current state and enters a new one, which gets the parameters and may itself move on at once. Gives
    // back the state in which that ends; none while the hook holds the change up.
    virtual StateRef toState(const engine::ClassInfo &kind, const engine::ValueMap &parameters = {});
    template <class T> std::shared_ptr<T> toState(const engine::ValueMap &parameters = {}) {
        return std::dynamic_pointer_cast<T>(toState(engine::ClassInfo::of<T>(), parameters));
    }
    StateRef toStateByName(std::string_view className, const engine::ValueMap &parameters = {});
    // By the place of its object.
    StateRef toStateByIndex(int index, const engine::ValueMap &parameters = {});
    // A look at a state without entering it, while a screen is made.
    void toStateEditor(std::string_view className);

    const StateRef &state() const { return _state; }
    template <class T> bool isIn() const { return dynamic_cast<const T *>(_state.get()) != nullptr; }
    const Object &stateObject() const { return _activeStateObject; } // the one shown last
    // Runs before every change of state, and may stop it.
    Hook &hookBeforeStateChange();

    engine::Event<StateRef, StateRef> onStateChanged; // the new one and the old

    // A machine overrides the four below instead, and calls its base's first.
    void created() final { onCreation(); }
    void update() final { onFrame(); }
    void fixedStep() final { onFixedStep(); }
    void destroyed() final { onDestruction(); }
    void enabled() override;
    std::string inWords() const override; // its state

protected:
    using engine::Registered::state; // for REGISTER

    virtual void onCreation();
    virtual void onFrame();
    virtual void onFixedStep();
    virtual void onDestruction();

    std::optional<TieInDataSource> lastDataSource() const; // of the dispatcher on its object
    // Follows another machine: to the state that the map has for its state, or else to the default, if there is one.
    void bindToStateMachine(const engine::Ref<MonoStateMachine> &otherMachine, StateClass defaultState,
                            std::map<StateClass, StateClass> bindMap);

private:
    StateRef change(const engine::ClassInfo &kind, const engine::ValueMap &parameters);
    void show(std::string_view stateName);

    std::vector<Object> _stateObjects;
    StateRef _state;
    std::unique_ptr<Hook> _beforeStateChange; // none until somebody asks for it
    Object _activeStateObject;
    engine::Subscription _binding;
};

// The base of the states. The callbacks of one end when it is left: `after(1, this, [this] { toState<StateNext>(); })`.
// A callback that names no owner asks `exited`, or is made with `whileIn`.
class MonoStateMachine::MonoState : public engine::Registered,
                                    public engine::Expiring,
                                    public std::enable_shared_from_this<MonoState> {
public:
    ~MonoState() override;

    virtual void enter(const engine::ValueMap & /*parameters*/) {}
    virtual void exit() {} // it counts as left by now: callbacks made here name another owner
    virtual void onFrame() {}
    virtual void onFixedStep() {}

    bool exited() const { return _exited; }
    bool expired() const final { return _exited || !_machine; } // a machine that is destroyed leaves its state later
    template <class Machine> Machine &machine() const { return dynamic_cast<Machine &>(*_machine); }

protected:
    template <class T> std::shared_ptr<T> toState(const engine::ValueMap &parameters = {}) {
        return _machine->toState<T>(parameters);
    }
    const engine::Ref<MonoStateMachine> &machine() const { return _machine; } // none once it has gone
    virtual void setMachine(const engine::Ref<MonoStateMachine> &machine) { _machine = machine; }
    engine::SceneObject &object() const { return _machine->object(); }
    Object stateObject() const { return _machine->stateObject(); }
    template <class T> engine::Ref<T> GetComponent() const { return object().component<T>(); }
    engine::Ref<TieInDispatcher> dispatcher() const;
    engine::Ref<TieInDispatcher> stateDispatcher() const; // of the state's object

private:
    friend class MonoStateMachine;

    void leave();

    bool _exited = false;
    engine::Ref<MonoStateMachine> _machine;
};

// A state that knows its machine by its class: `struct StateIdle : ParentState<DrawPile>`.
template <class Machine> class MonoStateMachine::ParentState : public MonoState {
protected:
    void setMachine(const engine::Ref<MonoStateMachine> &machine) override {
        MonoState::setMachine(machine);
        _m = machine ? &dynamic_cast<Machine &>(*machine) : nullptr;
    }

    engine::Ref<Machine> _m;
};
