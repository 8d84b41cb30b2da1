#pragma once

#include "events/puzzles/Puzzle.h"
#include "ui/modals/StackableModal.h"

namespace engine {
class Button;
}
class CountdownLabel;
class MLDisplay;
class MonoTray;
class SharedPuzzle;

// The screen of the running puzzle: its picture, its reward, and the pieces that the player can spare. With all pieces
// the reward is claimed here. While no puzzle runs it stays in `StateLoading`.
class ModalPuzzle : public StackableModal {
    REGISTERED;

public:
    // The caller pushes it on the modal stack.
    static engine::Ref<ModalPuzzle> Make();

    void tapClaim();
    void tapAskPuzzle();
    void tapPuzzleBook();

private:
    struct StateLoading : MonoState {};
    struct StateInProgress : MonoState {};
    struct StateReady : MonoState {};
    struct StateClaiming;
    struct StateComplete : MonoState {};

    void make();
    void populate(const EventSync::EventRef &e);
    void handlePuzzleUpdate();
    void showProgress();
    void detectState();
    void askForPuzzlePieces(const EventSync::EventRef &e);
    void afterCooldown();

    engine::Ref<MonoTray> _gridExtraPieces;
    engine::Ref<CountdownLabel> _timeLeftText;
    engine::Ref<engine::Button> _puzzleAskButton;
    engine::Ref<MLDisplay> _rewardDisplay;

    engine::Ref<SharedPuzzle> _puzzleDisplay;
    EventSync::EventRef _event;
};
