#include "social/lobby/MainState.h"

#include "engine/object/Register.h"
#include "social/lobby/MainQueue.h"
#include "tutorial/playback/Tutorials.h"

using namespace engine;

struct MainState::StateMainQueue : ParentState<MainState> {
    void enter(const ValueMap &) override {
        GetComponent<MainQueue>()->whenCompleted(_m.handle(), [machine = _m] {
            machine->toState<StateIdle>();
            if (constexpr std::string_view key = "tutorial_lobby"; Helpers::TutorialAvailable(key, ""))
                PWUtils::PlayTutorial(key);
        });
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
