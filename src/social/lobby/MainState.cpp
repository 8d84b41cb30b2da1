#include "social/lobby/MainState.h"

#include "engine/object/Register.h"
#include "social/lobby/MainQueue.h"
#include "social/lobby/ModalLobby.h"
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
    method("isLobbyInFront", &MainState::isLobbyInFront);
    state<StateMainQueue>("StateMainQueue");
    state<StateIdle>("StateIdle");
}

bool MainState::isLobbyInFront() const {
    const auto &open = MonoModal::OpenModals();
    return open.size() == 1 && open.front() && open.front()->object().component<ModalLobby>();
}

void MainState::onCreation() {
    MonoStateMachine::onCreation();
    toState<StateMainQueue>();
}
