/*
 * Runs the panel as a chain of states: load, slide in, then a loop that gets a piece, pops it up
 * and flies it to its place, and at last slide out. The states hand over through the panel's
 * fields: StateMakeSwap sets _index and _piece, and the placing states use them and destroy the
 * piece. StateDoneGainingPiece closes the loop or ends it. In animation-only mode the piece is
 * known beforehand, so the server is left out and the loop runs once.
 */
#include "events/puzzles/SharedPuzzleExchange.h"

#include "contract/Currency.h"
#include "contract/Puzzles.h"
#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "core/states/WhileIn.h"
#include "core/values/Conversion.h"
#include "data/player/Progress.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/base/Time.h"
#include "engine/layout/Padding.h"
#include "engine/motion/Tween.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "events/puzzles/ChickletPuzzlePieceExtra.h"
#include "events/puzzles/SharedPuzzle.h"
#include "events/puzzles/SharedPuzzlePiece.h"
#include "server/commands/catalogue/EventCommands.h"
#include "ui/animation/ABAnimation.h"
#include "ui/binding/SharedItemSwapper.h"
#include "ui/canvas/CanvasManager.h"
#include "ui/lists/MonoTray.h"
#include "ui/modals/ModalStack.h"
#include "ui/sound/SoundPlayer.h"

using namespace engine;

namespace {

constexpr float shownX = -700, slideSeconds = 1;
constexpr float longestWait = 8;                    // seconds for the server
constexpr float longStep = 0.33f, shortStep = 0.1f; // of `pieceAnimationTime`
constexpr const char *slideSound = "Meta/sliding_panel";

// Just past the right edge, with the padding added: a right padding of 40 gives 140, against -700
// when shown.
float hiddenX() {
    return 100 + float(CanvasManager::Padding().right);
}

} // namespace

struct SharedPuzzleExchange::StateSlideOut : ParentState<SharedPuzzleExchange> {
    void enter(const ValueMap &) override {
        moveAnchoredX(_m->_panel, hiddenX(), slideSeconds).onComplete(this, [this] { doneExit(); });
    }
    void doneExit() {
        // Taken out of the panel before the panel is destroyed, and run last, so that the caller
        // finds it already on its way out.
        const Callback callback = std::move(_m->_callback);
        object().destroy();
        if (callback)
            callback();
    }
};

struct SharedPuzzleExchange::StateDoneGainingPiece : ParentState<SharedPuzzleExchange> {
    void enter(const ValueMap &) override;
};

struct SharedPuzzleExchange::StatePositionPiece : ParentState<SharedPuzzleExchange> {
    void enter(const ValueMap &) override {
        // A loose piece has its pivot in the middle of its own cell, while its rectangle is that
        // of the whole picture. Moving the pivot to the middle of the rectangle during the flight
        // lets the cell end up in its own spot, not in the centre of the puzzle.
        movePivot(_m->_piece, {0.5f, 0.5f}, _m->pieceAnimationTime * longStep);
        _m->flyPiece(_m->_puzzle, [this] { afterPlacement(); });
    }
    void afterPlacement() {
        SoundPlayer::PlaySound("PostGame/thud", 0.5f);
        _m->_piece->object().destroy();
        // The piece already counts as the player's, so this refresh draws it into the picture in
        // place of the loose one just destroyed.
        _m->_puzzle->componentBelow<SharedPuzzle>()->refresh();
        shakeAnchored(_m->_puzzle, _m->pieceAnimationTime * longStep, 10.0f, {.vibrato = 20}).onComplete(this, [this] {
            doneShake();
        });
    }
    void doneShake() { toState<StateDoneGainingPiece>(); }
};

struct SharedPuzzleExchange::StateSendToExtra : ParentState<SharedPuzzleExchange> {
    void enter(const ValueMap &) override {
        for (const auto &cell : _m->_extraPieceGrid->object().componentsBelow<ChickletPuzzlePieceExtra>())
            if (cell->index() == _m->_index)
                _target = cell;
        // The tray was filled with pieces held more than once when the panel loaded, so the first
        // spare copy of a piece has no cell yet. Its new cell starts as empty and is filled in
        // done(), when the piece has landed.
        if (!_target) {
            TieInDataSource data(Puzzle(_m->_collectionType).piece(_m->_index));
            data.set("empty", true);
            _target = _m->_extraPieceGrid->addDefaultChicklet(data)->component<ChickletPuzzlePieceExtra>();
        }
        // Scrolls a frame later, not in the frame that may have added the cell.
        after(0, _m.get(), [this] {
            _m->_extraPieceGrid->scrollToChicklet(
                &_target->object(), MonoTray::PlacementType::Center, [this] { afterScrollTo(); }, true,
                _m->pieceAnimationTime * longStep);
        });
    }
    void afterScrollTo() {
        _m->flyPiece(_target, [this] {
            scale(_m->_piece, 0.5f, _m->pieceAnimationTime * shortStep).onComplete(this, [this] { done(); });
        });
    }
    void done() {
        _target->showPeice();
        _target->updateCounter();
        _m->_piece->object().destroy();
        toState<StateDoneGainingPiece>();
    }

    Ref<ChickletPuzzlePieceExtra> _target;
};

struct SharedPuzzleExchange::StateMakeSwap : ParentState<SharedPuzzleExchange> {
    Delay _patience;
    double _asked = 0;

    void enter(const ValueMap &) override {
        // A known piece needs no request. Otherwise the server is asked only while the puzzle that
        // was loaded still runs.
        if (_m->_animationOnly)
            createPiece();
        else if (showsRunningPuzzle())
            convert();
        else
            toState<StateSlideOut>();
    }
    // Where the server takes too long, the piece is found in the puzzle later.
    void convert() {
        _asked = Time::game();
        // Whichever comes first decides: the answer cancels this timer, or the timer leaves the
        // state, to which whileIn ties the answer.
        _patience = after(longestWait, this, [this] { toState<StateSlideOut>(); });
        ServerBase::CollectionConvert(waitingPieces,
                                      whileIn(*this, [this](const ServerRequest::Ref &s) { afterConvert(*s); }));
    }
    // The server picks from the puzzle that runs when it is asked. That can be the next one by the time of its answer.
    bool showsRunningPuzzle() const {
        const auto event = Puzzle::RunningEvent();
        return event && event->id() == _m->_eventId;
    }
    void afterConvert(const ServerRequest &s) {
        _patience.cancel();
        // Adds up over all pieces of this panel. With answers of 3 seconds each, the sums 3 and 6
        // let the loop go on, and 9 passes longestWait, so StateDoneGainingPiece slides out with
        // the rest still waiting.
        _m->_secondsWaited += Time::game() - _asked;
        // The order matters: the answer is parsed only after the request is known to have
        // succeeded.
        if (!s.succeeded() || !s.parsed().map().has("itemIndex") || !showsRunningPuzzle()) {
            toState<StateSlideOut>();
            return;
        }
        _m->_index = Helpers::ToInt32(s.parsed()["itemIndex"]);
        ModalStack::WhenUncovered(this, [this] { createPiece(); });
    }
    void createPiece() {
        _m->_piece = SharedPuzzlePiece::Make(_m->_collectionType, _m->_index);
        SceneObject &piece = _m->_piece->object();
        TransformExtensions::SetCanvasLayer(piece, CanvasManager::Layer::TopMost);
        // Pops up from almost nothing to 1.2, larger than life; flyPiece() brings it back to 1 as
        // it lands.
        piece.transform().setScale(0.01f);
        piece.transform().setAnchoredPosition({-300, 0});
        scale(piece, 1.2f, _m->pieceAnimationTime * longStep).ease(Ease::OutBack).onComplete(this, [this] {
            afterPopIn();
        });
        SoundPlayer::PlaySound("Generic/Upper01");
    }
    void afterPopIn() {
        const Puzzle puzzle(_m->_collectionType, _m->_eventId);
        // The new piece is counted already, so a first copy gives 1 and goes into the picture, a
        // second gives 2 and goes to the extras. Once the puzzle is claimed the picture has no
        // gaps, and even a first copy is an extra.
        if (puzzle.copies(_m->_index) > 1 || puzzle.hasClaimed())
            toState<StateSendToExtra>();
        else
            toState<StatePositionPiece>();
    }
};

// On a slow line the other pieces wait for the lobby, where they keep nobody from playing.
void SharedPuzzleExchange::StateDoneGainingPiece::enter(const ValueMap &) {
    if (!_m->_animationOnly && WaitingPieces() > 0 && _m->_secondsWaited < longestWait)
        toState<StateMakeSwap>();
    else
        toState<StateSlideOut>();
}

struct SharedPuzzleExchange::StateSlideIn : ParentState<SharedPuzzleExchange> {
    void enter(const ValueMap &) override {
        SoundPlayer::PlaySound(slideSound);
        moveAnchoredX(_m->_panel, shownX, slideSeconds).onComplete(this, [this] { doneEnter(); });
    }
    void doneEnter() {
        // Sets the pace once, from the full number of waiting pieces, before the first is
        // converted and that number falls.
        if (!_m->_animationOnly)
            _m->hurry();
        toState<StateMakeSwap>();
    }
};

struct SharedPuzzleExchange::StateLoadData : ParentState<SharedPuzzleExchange> {
    void enter(const ValueMap &) override {
        _m->_panel->transform().setAnchoredPosition({hiddenX(), 0});
        // The event is fetched a frame later in the ordinary mode, when this state has already
        // been left for StateSlideIn. That is why the delay belongs to the panel and captures it,
        // not this state. Until then _collectionType is still 0.
        if (_m->_animationOnly)
            gotEvent(*_m, EventSync::Current(EventType::Puzzle));
        else
            after(0, _m.get(), [panel = _m] { gotEvent(*panel, Puzzle::RunningEvent()); });
        _m->_puzzleSwapper->run({std::to_string(_m->_collectionType)});
        toState<StateSlideIn>();
    }
    static void gotEvent(SharedPuzzleExchange &panel, const EventSync::EventRef &e) {
        // The animation keeps the type it was given, whichever event is current.
        if (e && !panel._animationOnly)
            panel._collectionType = e->subType();
        // With no event the id is 0, and showsRunningPuzzle() then sends the panel out again
        // without a request.
        panel._eventId = e ? e->id() : 0;
        panel._extraPieceGrid->fillWith(Puzzle(panel._collectionType).piecesWithMoreThan(1));
    }
};

REGISTER(SharedPuzzleExchange, MonoStateMachine) {
    field("_puzzleSwapper", &SharedPuzzleExchange::_puzzleSwapper).required();
    field("_extraPieceGrid", &SharedPuzzleExchange::_extraPieceGrid).required();
    field("_puzzle", &SharedPuzzleExchange::_puzzle).required();
    field("_panel", &SharedPuzzleExchange::_panel).required();
    field("pieceAnimationTime", &SharedPuzzleExchange::pieceAnimationTime);
    state<StateLoadData>("StateLoadData");
    state<StateSlideIn>("StateSlideIn");
    state<StateMakeSwap>("StateMakeSwap");
    state<StatePositionPiece>("StatePositionPiece");
    state<StateSendToExtra>("StateSendToExtra");
    state<StateDoneGainingPiece>("StateDoneGainingPiece");
    state<StateSlideOut>("StateSlideOut");
}

int SharedPuzzleExchange::WaitingPieces() {
    const auto waiting = (*Game::Me())["currencies"]->get({Currency::PuzzlePieces});
    const bool isOpen = Helpers::FeatureIsUnlocked(Feature::Puzzles) && EventSync::Current(EventType::Puzzle);
    // A player without an entry for this currency counts as having none.
    return waiting && isOpen ? waiting->getInt("amount") : 0;
}

Ref<SharedPuzzleExchange> SharedPuzzleExchange::create(Callback callback) {
    const auto panel = Helpers::create<SharedPuzzleExchange>("shared/sharedPuzzleExchange");
    TransformExtensions::SetCanvasLayer(panel->object(), CanvasManager::Layer::TopMost);
    panel->_callback = std::move(callback);
    return panel;
}

Ref<SharedPuzzleExchange> SharedPuzzleExchange::Make(Callback callback) {
    const auto panel = create(std::move(callback));
    panel->toState<StateLoadData>();
    return panel;
}

void SharedPuzzleExchange::MakeAnimationOnly(Callback callback, int collectionType, int index) {
    create(std::move(callback))->makeAnimationOnly(collectionType, index);
}

void SharedPuzzleExchange::makeAnimationOnly(int collectionType, int index) {
    // Set before StateLoadData is entered, which already chooses its way by these fields.
    _animationOnly = true;
    _collectionType = collectionType;
    _index = index;
    toState<StateLoadData>();
}

void SharedPuzzleExchange::hurry() {
    constexpr float secondsForAll = 3, secondsOfServer = 0.2f;
    constexpr float allSteps = 1.2f; // of `pieceAnimationTime`, until a piece is in its place
    // For 5 pieces, 3 / 5 - 0.2 leaves 0.4 seconds each, and 0.4 / 1.2 sets pieceAnimationTime to
    // about 0.33. A single piece would get 2.33 and is held to the time already set, so this never
    // slows the panel down. From 15 pieces on nothing is left after the server's share, and the
    // floor of 0.02 applies.
    const float secondsForEach = secondsForAll / float(std::max(1, WaitingPieces())) - secondsOfServer;
    pieceAnimationTime = std::clamp(secondsForEach / allSteps, 0.02f, pieceAnimationTime);
}

void SharedPuzzleExchange::flyPiece(const ScreenPosition &to, Callback landed) {
    const float seconds = pieceAnimationTime * longStep;
    SoundPlayer::PlaySound(slideSound);
    // Different easing for x and y bends the path into a curve. The scaling waits until both are
    // through, so at 0.8 the landing is reported after 0.8 * (0.33 + 0.1), about 0.34 seconds.
    ABAnimation::FlyX(_piece, to, seconds).ease(Ease::InOutBack);
    ABAnimation::FlyY(_piece, to, seconds).ease(Ease::InOutCubic);
    scale(_piece, 1.0f, pieceAnimationTime * shortStep).delay(seconds).ease(Ease::InBack).onComplete(this, landed);
}

void SharedPuzzleExchange::onDestruction() {
    MonoStateMachine::onDestruction();
    // The piece is an object of its own, so one still in the air would otherwise outlive the
    // panel.
    if (_piece)
        _piece->object().destroy();
}
