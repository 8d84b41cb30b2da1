#pragma once

#include "core/states/MonoStateMachine.h"

// Mirrors the `MainQueue` on its object as two states, for tutorials and templates that wait for a calm lobby.
// The lobby's own tutorial begins then.
class MainState : public MonoStateMachine {
    REGISTERED;

public:
    struct StateMainQueue;
    struct StateIdle : ParentState<MainState> {};

    // No dialog, question or page lies over it, and nobody writes in the chat.
    bool isLobbyInFront() const;
    // The same, for a pop-up that nobody asked for: it never opens over a page in which the player reads or writes, and
    // waits for the way back to the lobby.
    void whenLobbyIsInFront(engine::Owner owner, std::function<void()> show) const;
    // Nor does the chat lie over it, which only a lesson minds.
    bool isFreeForLesson() const;
    // The town's first lesson, in which the guide says hello, is still to come.
    static bool isLessonDue();
    // The town's first lesson is still to speak of the bubbles of experience, and they stay until it has.
    bool willExplainBubbles() const { return _willExplainBubbles; }
    void bubblesExplained() { _willExplainBubbles = false; }

protected:
    void onCreation() override;

private:
    void teachWhenFree();

    bool _willExplainBubbles = false;
};
