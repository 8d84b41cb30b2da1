/*
 * Follows one puzzle event through the states of a board. StateLoading looks for a running event,
 * gives it to the picture and the countdown, and lets detectState choose where to go on. From
 * StateInProgress the board moves to StateReady when the pieces are complete, or through
 * StateTurnOver back to loading when time runs out. The states share _e, which StateLoading alone
 * sets, so the later ones can use it without a check.
 */
#include "events/puzzles/SharedPuzzleLobby.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "events/puzzles/ModalPuzzle.h"
#include "events/puzzles/SharedPuzzle.h"
#include "ui/modals/ModalStack.h"
#include "ui/text/CountdownLabel.h"

using namespace engine;

// Lasts until a puzzle runs: the game hears of the next one only a while after the last has ended.
struct SharedPuzzleLobby::StateLoading : ParentState<SharedPuzzleLobby> {
    void onFrame() override {
        _m->_e = Puzzle::RunningEvent();
        if (!_m->_e)
            return;
        _m->picture()->gotEvent(_m->_e);
        _m->_timeLeft->setEnd(_m->_e->endTime());
        // Comes last because it leaves this state, and the states it chooses from rely on _e.
        _m->detectState();
    }
};

struct SharedPuzzleLobby::StateTurnOver : ParentState<SharedPuzzleLobby> {
    void enter(const ValueMap &) override {
        // Gives the ended puzzle three more seconds on the board before the search starts again.
        after(3, this, [this] {
            _m->picture()->hardRefresh();
            toState<StateLoading>();
        });
    }
};

// Doesn't watch the end of the event as StateInProgress does, so a finished puzzle keeps its place
// here until it is claimed.
struct SharedPuzzleLobby::StateReady : ParentState<SharedPuzzleLobby> {
    void enter(const ValueMap &) override {
        (*Game::Me())["collections"]->OnFrameAfterChange.listen(this, [this] { checkForComplete(); });
    }
    void checkForComplete() {
        if (!Puzzle(*_m->_e).hasClaimed())
            return;
        // With the reward claimed, this takes the mask and the outline off the picture.
        _m->picture()->refresh();
        toState<StateComplete>();
    }
};

struct SharedPuzzleLobby::StateInProgress : ParentState<SharedPuzzleLobby> {
    void enter(const ValueMap &) override {
        Puzzle::PiecesOfPlayer()->OnFrameAfterChange.listen(this, [this] { checkForReady(); });
    }
    void onFrame() override {
        if (!_m->_e->running())
            toState<StateTurnOver>();
    }
    void checkForReady() {
        // Runs on each change of the pieces, so the picture grows even when the puzzle isn't full
        // yet.
        _m->picture()->refresh();
        if (Puzzle(*_m->_e).hasAllPieces())
            toState<StateReady>();
    }
};

REGISTER(SharedPuzzleLobby, MonoStateMachine) {
    field("_timeLeft", &SharedPuzzleLobby::_timeLeft).required();
    method("tapMe", &SharedPuzzleLobby::tapMe);
    method("tapReady", &SharedPuzzleLobby::tapReady);
    state<StateLoading>("StateLoading");
    state<StateInProgress>("StateInProgress");
    state<StateReady>("StateReady");
    state<StateComplete>("StateComplete");
    state<StateTurnOver>("StateTurnOver");
}

Ref<SharedPuzzleLobby> SharedPuzzleLobby::Make() {
    return Helpers::create<SharedPuzzleLobby>("shared/sharedPuzzleLobby");
}

void SharedPuzzleLobby::started() {
    toState<StateLoading>();
}

Ref<SharedPuzzle> SharedPuzzleLobby::picture() const {
    return object().componentBelow<SharedPuzzle>();
}

void SharedPuzzleLobby::detectState() {
    const Puzzle puzzle(*_e);
    // Asked first, so that a claimed puzzle doesn't show as ready because its pieces are all
    // there.
    if (puzzle.hasClaimed())
        toState<StateComplete>();
    else if (puzzle.hasAllPieces())
        toState<StateReady>();
    else
        toState<StateInProgress>();
}

void SharedPuzzleLobby::tapMe() {
    // Further taps do nothing while the screen is there; without this, two quick taps would open
    // it twice.
    if (_modalPuzzle)
        return;
    _modalPuzzle = ModalPuzzle::Make();
    ModalStack::Show(_modalPuzzle);
}
