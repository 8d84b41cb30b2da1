#pragma once

#include "events/puzzles/Puzzle.h"

class CountdownLabel;
class ModalPuzzle;
class SharedPuzzle;

// The lobby's board for the running puzzle: its picture, the time left, and whether the reward waits. A tap opens the
// puzzle's screen. When an unfinished puzzle's time is up, the board waits for the next one.
class SharedPuzzleLobby : public MonoStateMachine {
    REGISTERED;

public:
    static engine::Ref<SharedPuzzleLobby> Make();

    void tapMe();
    void tapReady() { tapMe(); }

    void started() override;

private:
    struct StateLoading;
    struct StateInProgress;
    struct StateReady;
    struct StateComplete : MonoState {};
    struct StateTurnOver;

    engine::Ref<SharedPuzzle> picture() const;
    void detectState();

    engine::Ref<CountdownLabel> _timeLeft;

    EventSync::EventRef _e;
    engine::Ref<ModalPuzzle> _modalPuzzle;
};
