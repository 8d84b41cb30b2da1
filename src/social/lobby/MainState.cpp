/*
 * Tells when the lobby is free for a dialog or a lesson, and lets others wait for that moment. The
 * machine starts in the state that waits for the queue of pop-ups. When the queue completes, it
 * turns idle and, if the lesson is due, tries to play it until nothing is in the way. Both waits
 * work by looking again at short intervals.
 */
#include "social/lobby/MainState.h"

#include "clubs/chat/SharedChatClient.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "engine/text/InputField.h"
#include "social/lobby/MainQueue.h"
#include "social/lobby/ModalLobby.h"
#include "tutorial/playback/Tutorials.h"
#include "ui/input/ModalBlocker.h"

using namespace engine;

static constexpr std::string_view lesson = "tutorial_lobby";
static constexpr float glance = 0.2f; // seconds between two looks

struct MainState::StateMainQueue : ParentState<MainState> {
    void enter(const ValueMap &) override {
        // If the queue has already completed, the callback runs at once, within enter.
        GetComponent<MainQueue>()->whenCompleted(_m.handle(), [machine = _m] {
            machine->toState<StateIdle>();
            if (!isLessonDue())
                return;
            machine->_willExplainBubbles = true;
            machine->teachWhenFree();
        });
    }
};

REGISTER(MainState, MonoStateMachine) {
    method("isLobbyInFront", &MainState::isLobbyInFront);
    method("isFreeForLesson", &MainState::isFreeForLesson);
    method("bubblesExplained", &MainState::bubblesExplained);
    state<StateMainQueue>("StateMainQueue");
    state<StateIdle>("StateIdle");
}

bool MainState::isLessonDue() {
    return Helpers::TutorialAvailable(lesson, "");
}

bool MainState::isLobbyInFront() const {
    // Empty entries are skipped and any dialog without a ModalLobby ends the search. With no
    // dialog open the flag stays false, so the lobby itself has to be there.
    bool isOpen = false;
    for (const Ref<MonoModal> &modal : MonoModal::OpenModals()) {
        if (modal && !modal->object().component<ModalLobby>())
            return false;
        isOpen = isOpen || modal;
    }
    return isOpen && !ModalBlocker::IsAnyShadeUp() && !InputField::focused();
}

void MainState::whenLobbyIsInFront(Owner owner, std::function<void()> show) const {
    // The first look is immediate, so show may run before this returns. Otherwise the same owner
    // is passed on from one look to the next.
    if (isLobbyInFront())
        return show();
    after(glance, owner, [lobby = Ref(this), owner, show = std::move(show)] {
        if (lobby)
            lobby->whenLobbyIsInFront(owner, show);
    });
}

bool MainState::isFreeForLesson() const {
    const auto chat = SharedChatClient::Singleton();
    // A chat client that doesn't exist counts as closed.
    return isLobbyInFront() && !(chat && chat->isOpen());
}

// It may begin only once, so it doesn't before it can be seen.
void MainState::teachWhenFree() {
    if (isFreeForLesson())
        PWUtils::PlayTutorial(lesson, [lobby = Ref(this)](bool) {
            // Called whatever the lesson reports, so the bubbles don't stay held back after one
            // that failed.
            if (lobby)
                lobby->bubblesExplained();
        });
    else
        after(glance, this, [this] { teachWhenFree(); });
}

void MainState::onCreation() {
    MonoStateMachine::onCreation();
    toState<StateMainQueue>();
}
