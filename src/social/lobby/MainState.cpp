#include "social/lobby/MainState.h"

#include "engine/object/Register.h"
#include "social/lobby/MainQueue.h"

using namespace engine;

struct MainState::StateMainQueue : ParentState<MainState> {
    void enter(const ValueMap &) override {
        GetComponent<MainQueue>()->whenCompleted(_m.handle(), [machine = _m] { machine->toState<StateIdle>(); });
    }
};

REGISTER(MainState, MonoStateMachine) {
    state<StateMainQueue>("StateMainQueue");
    state<StateIdle>("StateIdle");
}

void MainState::onCreation() {
    MonoStateMachine::onCreation();
    toState<StateMainQueue>();
}
