#include "social/lobby/MainState.h"

#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "social/lobby/MainQueue.h"
#include "social/lobby/ModalLobby.h"
#include "tutorial/playback/Tutorials.h"
#include "ui/input/ModalBlocker.h"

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
    bool isOpen = false;
    for (const Ref<MonoModal> &modal : MonoModal::OpenModals()) {
        if (modal && !modal->object().component<ModalLobby>())
            return false;
        isOpen = isOpen || modal;
    }
    return isOpen && !ModalBlocker::IsAnyShadeUp();
}

void MainState::whenLobbyIsInFront(Owner owner, std::function<void()> show) const {
    constexpr float glance = 0.2f;
    if (isLobbyInFront())
        return show();
    after(glance, owner, [lobby = Ref(this), owner, show = std::move(show)] {
        if (lobby)
            lobby->whenLobbyIsInFront(owner, show);
    });
}

void MainState::onCreation() {
    MonoStateMachine::onCreation();
    toState<StateMainQueue>();
}
