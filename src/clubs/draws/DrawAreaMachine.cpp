/*
 * Runs the draw area as a state machine that follows the player's rows. `init` shows the count and
 * calls `detectState`, which sends waiting friendly draws through `StatePending` and
 * `StateAccepting`, and otherwise settles on drawing or on turning in. The replay and the turn-in
 * both lead back to `detectState`, while a draw leaves its state only when the stacks' rows show
 * that they are full. Taps count only in a state that fits them.
 */
#include "clubs/draws/DrawAreaMachine.h"

#include "clubs/draws/ClubDraws.h"
#include "clubs/draws/ClubStacks.h"
#include "clubs/draws/SharedClubCardDraw.h"
#include "clubs/draws/SharedFriendlyDraw.h"
#include "clubs/event/ModalClub.h"
#include "clubs/event/SharedStackTurnIn.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "core/values/Formatting.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/TypeSelect.h"
#include "engine/motion/AuthoredTween.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Button.h"
#include "platform/ads/ModalAdPlacement.h"
#include "server/commands/catalogue/ClubCommands.h"
#include "ui/bars/SharedTopBar.h"
#include "ui/dialogs/Asking.h"
#include "ui/input/InputLock.h"

using namespace engine;

// The base of the states during which the club's screen and the top bar take no taps.
struct DrawAreaMachine::StateLocking : ParentState<DrawAreaMachine> {
    void enter(const ValueMap &) override {
        // Both locks are made for the area's object, which outlives the state, so `exit` has to
        // undo them.
        _unlockScreen = lockFor(object(), ModalClub::Current());
        _unlockBar = lockFor(object(), Scene::first<SharedTopBar>());
    }

    void exit() override {
        _unlockScreen();
        _unlockBar();
    }

    std::function<void()> _unlockScreen, _unlockBar;
};

// Replays the friendly draws while the server is told that they were seen. A late answer keeps nobody waiting.
struct DrawAreaMachine::StateAccepting : StateLocking {
    void enter(const ValueMap &parameters) override {
        StateLocking::enter(parameters);
        // Raised before the request, because the replay may end before the answer comes and
        // "pending_draws" may still hold the same cards. Without it `detectState` would replay
        // them again. A failed answer leaves it raised until the next `init`.
        _m->_isUnconfirmed = true;
        // Holds the area and not the state, which may be over by the time of the answer.
        Server::ClubCollectionConfirm({_m.handle(), [area = _m](const ServerRequest::Ref &answer) {
                                           area->_isUnconfirmed = !answer->succeeded();
                                       }});
        SharedFriendlyDraw::Make(whileIn(*this, [this] { replayed(); }));
    }

    void replayed() {
        // The last card replayed need not be the highest of its stack.
        if (const auto screen = ModalClub::Current())
            screen->refreshClubStackValues(true);
        _m->detectState();
    }
};

struct DrawAreaMachine::StatePending : StateLocking {
    void enter(const ValueMap &parameters) override {
        StateLocking::enter(parameters);
        // If `tapFriendAccept` starts the replay first, `whileIn` drops this call, so it isn't
        // started twice.
        Game::DelayedCallback(whileIn(*this, [this] { toState<StateAccepting>(); }), 1);
    }
};

// Does nothing itself; being in it is what lets `tapTurnInStacks` through.
struct DrawAreaMachine::StateDrawComplete : ParentState<DrawAreaMachine> {};

struct DrawAreaMachine::StateDrawIncomplete : ParentState<DrawAreaMachine> {
    void enter(const ValueMap &) override {
        setDrawing(false);
        (*Game::Me())["club_stacks"]->onUpdate.listen(this, [this](const auto &) { stacksUpdated(); });
    }

    // Runs on any change of the stacks' rows, so it need not be this player's draw that fills
    // them.
    void stacksUpdated() {
        if (stacksComplete())
            toState<StateDrawComplete>();
    }

    void tapDraw() {
        if (_drawing)
            return;
        // With nothing to draw, an ad is offered instead. No draw has begun, so `onDrawStart`
        // isn't raised.
        if (ClubDraws::held() <= 0) {
            ModalAdPlacement::Make();
            return;
        }
        _m->onDrawStart.raise();
        setDrawing(true);
        // Counted down without waiting for the server; `SharedClubCardDraw::ask` gives it back on
        // a refusal. It must come before `Make`, which from then on takes an update of this row
        // for the server's word.
        ClubDraws::row()->set("amount", ClubDraws::held() - 1);
        // The fourth King ends this state before its draw is over.
        SharedClubCardDraw::Make([area = _m, afterCall = whileIn(*this, [this] { setDrawing(false); })] {
            if (area)
                area->onDrawComplete.raise();
            afterCall();
        });
    }

    // The button stays usable with no draws left, since a tap then leads to the ad; only the
    // beckoning stops.
    void setDrawing(bool drawing) {
        _drawing = drawing;
        stateObject()->componentBelow<Button>()->setInteractable(!drawing);
        const auto beckoning = stateObject()->componentBelow<AuthoredTween>();
        if (!drawing && ClubDraws::held() > 0)
            beckoning->play();
        else
            beckoning->pause();
    }

    bool _drawing = false;
};

// Its work belongs to the area and is seen through even when `init` ends the state.
struct DrawAreaMachine::StateDrawTurningIn : ParentState<DrawAreaMachine> {
    void enter(const ValueMap &) override { _m->turnInStacks(); }
};

REGISTER(DrawAreaMachine, MonoStateMachine) {
    field("_drawsAvailable", &DrawAreaMachine::_drawsAvailable).required();
    method("tapDraw", &DrawAreaMachine::tapDraw);
    method("tapTurnInStacks", &DrawAreaMachine::tapTurnInStacks);
    method("tapFriendAccept", &DrawAreaMachine::tapFriendAccept);
    state<StatePending>("StatePending");
    state<StateAccepting>("StateAccepting");
    state<StateDrawIncomplete>("StateDrawIncomplete");
    state<StateDrawComplete>("StateDrawComplete");
    state<StateDrawTurningIn>("StateDrawTurningIn");
}

void DrawAreaMachine::init(std::function<void()> pendingDrawCallback) {
    // Stored before `detectState`, which may call it right away.
    _pendingDrawCallback = std::move(pendingDrawCallback);
    _isUnconfirmed = false;
    updateDrawCount();
    // Takes the place of the former subscription when `init` is called again.
    _drawCount = ClubDraws::row()->onUpdate.add(this, [this](const auto &) { updateDrawCount(); });
    detectState();
}

void DrawAreaMachine::updateDrawCount() {
    _drawsAvailable->setText(Helpers::Grouped(ClubDraws::held()));
    _drawsAvailable->object().parent()->setActive(true);
}

// While a replay is due the callback is held back; it runs when the replay has led here again.
void DrawAreaMachine::detectState() {
    if (pendingCalls() && !_isUnconfirmed) {
        toState<StatePending>();
        return;
    }
    if (stacksComplete())
        toState<StateDrawComplete>();
    else
        toState<StateDrawIncomplete>();
    if (_pendingDrawCallback)
        _pendingDrawCallback();
}

bool DrawAreaMachine::pendingCalls() {
    const std::string draws = Game::Me()->personal()->getString("pending_draws");
    // An empty list, "[]", is two characters long, so anything longer in brackets counts as
    // waiting. The entries themselves are not checked here, as they are in `ClubDraws::friendly`.
    return draws.size() > 2 && draws.starts_with('[') && draws.ends_with(']');
}

bool DrawAreaMachine::stacksComplete() {
    const auto isFull = [](const auto &stack) { return stack->getInt("value") >= Rank::King; };
    // Three Kings and a Queen count as 3, which is too few for the four stacks.
    return std::ranges::count_if((*Game::Me())["club_stacks"]->rows(), isFull) >= clubStacks;
}

void DrawAreaMachine::tapDraw() {
    if (const auto drawing = std::dynamic_pointer_cast<StateDrawIncomplete>(state()))
        drawing->tapDraw();
}

void DrawAreaMachine::tapTurnInStacks() {
    if (isIn<StateDrawComplete>())
        toState<StateDrawTurningIn>();
}

void DrawAreaMachine::tapFriendAccept() {
    if (!isIn<StateAccepting>())
        toState<StateAccepting>();
}

void DrawAreaMachine::turnInStacks() {
    const auto screen = ModalClub::Current();
    // Holds the collection as it is until `doneAnim`, where success and refusal both end.
    if (screen)
        screen->pauseCollectionUpdate(true);
    onDrawStart.raise();
    const auto endWait = screen ? screen->beginWait() : [] {};
    const auto turnedIn = [this, endWait](const auto &answer) {
        endWait();
        afterReq(answer->parsed()["item_type"]);
    };
    const auto refused = [this, endWait](const auto &) {
        endWait();
        doneAnim();
    };
    Server::ClubCollectionComplete(Asking::successOrMessage(*this, turnedIn, refused));
}

void DrawAreaMachine::afterReq(const Value &itemType) {
    const auto screen = ModalClub::Current();
    const auto item = itemType.isNone() ? nullptr : TypeSelect::Select("club_collection_items", itemType);
    // With no screen or no known item there is nothing to fly, but the turn-in must still end, so
    // that `onDrawComplete` follows `onDrawStart`.
    if (!screen || !item)
        return doneAnim();
    screen->refreshClubStackValues(true);
    // The bar is released before the area is looked for, so it is freed even if the area has gone
    // during the flight.
    const auto landed = [self = Ref(this), unlockBar = lockFor(object(), Scene::first<SharedTopBar>())] {
        unlockBar();
        if (self)
            self->doneAnim();
    };
    SharedStackTurnIn::Make(item->getInt("id"), stateObject()->transform().worldPosition(), landed);
}

void DrawAreaMachine::doneAnim() {
    if (const auto screen = ModalClub::Current()) {
        screen->pauseCollectionUpdate(false);
        screen->fillCollectionItems();
        screen->refreshClubStackValues(true);
    }
    onDrawComplete.raise();
    // Comes last, so that listeners have heard the end of the turn-in before a new state or the
    // callback starts anything.
    detectState();
}
