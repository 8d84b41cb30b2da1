/*
 * Runs one state at a time and shows the object that bears the name of the state's class. The ways
 * in by name and by index lead to toState, which asks the hook first if there is one; `change`
 * then leaves the old state, makes and enters the new one and raises onStateChanged. A machine
 * bound to another one listens to that event and maps the other's states to its own.
 */
#include "core/states/MonoStateMachine.h"

#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "ui/binding/TieInDispatcher.h"

using namespace engine;

REGISTER(MonoStateMachine, Component) {
    field("_stateObjects", &MonoStateMachine::_stateObjects);
}

MonoStateMachine::~MonoStateMachine() = default;

MonoStateMachine::MonoState::~MonoState() = default;

void MonoStateMachine::onCreation() {
    // The objects stay hidden until a state is shown. An empty entry is logged but stays in the
    // list, so every later loop has to test for it.
    for (const Object &stateObject : _stateObjects)
        if (stateObject)
            stateObject->setActive(false);
        else
            log::error((object().parent() ? std::string(object().parent()->name()) : std::string()) + "." +
                       std::string(object().name()) + " HAS A MISSING STATE!");
}

void MonoStateMachine::enabled() {
    if (_state)
        show(ClassInfo::of(*_state).shortName());
}

void MonoStateMachine::onFrame() {
    if (_state)
        _state->onFrame();
}

void MonoStateMachine::onFixedStep() {
    if (_state)
        _state->onFixedStep();
}

void MonoStateMachine::onDestruction() {
    // Ended first, so that the other machine can't lead this one into a new state while it goes.
    // The state leaves while it still has its machine and loses it only afterwards, as `leave`
    // keeps it alive into the next frame.
    _binding.end();
    if (const StateRef last = std::exchange(_state, nullptr)) {
        last->leave();
        last->setMachine(nullptr);
    }
}

std::string MonoStateMachine::inWords() const {
    return _state ? std::string(ClassInfo::of(*_state).shortName()) : std::string();
}

MonoStateMachine::StateRef MonoStateMachine::toState(const ClassInfo &kind, const ValueMap &parameters) {
    if (!_beforeStateChange)
        return change(kind, parameters);
    // The hook may answer much later, so the machine is held by a Ref that is tested then, and
    // `kind` must outlive the wait. The caller gets null even if the change has already happened
    // within this call.
    _beforeStateChange->run([machine = Ref(this), &kind, parameters](bool resumed) {
        if (resumed && machine)
            machine->change(kind, parameters);
    });
    return nullptr;
}

MonoStateMachine::StateRef MonoStateMachine::change(const ClassInfo &kind, const ValueMap &parameters) {
    const StateRef old = _state;
    if (old)
        old->leave();
    // Owned here until the cast has succeeded: a class that is no state makes it throw, and the
    // object is then freed. Afterwards the StateRef owns it, hence the release.
    std::unique_ptr<Registered> made(kind.make());
    const StateRef entered(&dynamic_cast<MonoState &>(*made));
    made.release();
    // Current before `show` and `enter`, since either may ask the machine for its state or lead on
    // to another.
    _state = entered;
    entered->setMachine(this);
    show(kind.shortName());
    entered->enter(parameters);
    onStateChanged.raise(StateRef(_state), old); // a copy: a handler may lead on to the next
    // This may be a later state than the one made here, if `enter` or a handler has moved on.
    return _state;
}

void MonoStateMachine::show(std::string_view stateName) {
    // Showing an object runs its components, which may want to know the state's object.
    for (const Object &stateObject : _stateObjects)
        if (stateObject && stateObject->name() == stateName)
            _activeStateObject = stateObject;
    toStateEditor(stateName);
}

void MonoStateMachine::toStateEditor(std::string_view className) {
    for (const Object &stateObject : _stateObjects)
        if (stateObject)
            stateObject->setActive(stateObject->name() == className);
}

MonoStateMachine::StateRef MonoStateMachine::toStateByName(std::string_view className, const ValueMap &parameters) {
    if (StateClass kind = classInfo().state(className))
        return toState(*kind, parameters);
    log::error(classInfo().name() + " has no state \"" + std::string(className) + "\"");
    return nullptr;
}

MonoStateMachine::StateRef MonoStateMachine::toStateByIndex(int index, const ValueMap &parameters) {
    if (index < 0 || std::size_t(index) >= _stateObjects.size() || !_stateObjects[std::size_t(index)])
        return nullptr;
    // The index counts the state objects, and the object's name must be that of a state's class.
    return toStateByName(_stateObjects[std::size_t(index)]->name(), parameters);
}

Hook &MonoStateMachine::hookBeforeStateChange() {
    // Made on demand, because toState changes directly and returns the new state only as long as
    // there is no hook.
    if (!_beforeStateChange)
        _beforeStateChange = std::make_unique<Hook>();
    return *_beforeStateChange;
}

std::optional<TieInDataSource> MonoStateMachine::lastDataSource() const {
    const auto dispatcher = object().component<TieInDispatcher>();
    return dispatcher ? dispatcher->lastDataSource() : std::nullopt;
}

void MonoStateMachine::bindToStateMachine(const Ref<MonoStateMachine> &otherMachine, StateClass defaultState,
                                          std::map<StateClass, StateClass> bindMap) {
    // A state mapped to null, or an unmapped one without a default, leaves this machine where it
    // is.
    const auto follow = [this, bindMap = std::move(bindMap)](const StateRef &state, StateClass otherwise) {
        const auto mapped = state ? bindMap.find(&ClassInfo::of(*state)) : bindMap.end();
        if (StateClass next = mapped == bindMap.end() ? otherwise : mapped->second)
            toState(*next);
    };
    _binding = otherMachine->onStateChanged.add(
        this, [follow, defaultState](const StateRef &state, const StateRef &) { follow(state, defaultState); });
    // The other machine's present state counts at once, but without the default, which is only for
    // its later changes.
    follow(otherMachine->state(), nullptr);
}

void MonoStateMachine::MonoState::leave() {
    _exited = true;
    exit();
    nextFrame([self = shared_from_this()] {}); // it may be in the middle of a function that led here
}

Ref<TieInDispatcher> MonoStateMachine::MonoState::dispatcher() const {
    return GetComponent<TieInDispatcher>();
}

Ref<TieInDispatcher> MonoStateMachine::MonoState::stateDispatcher() const {
    const Object shown = stateObject();
    return shown ? shown->component<TieInDispatcher>() : nullptr;
}
