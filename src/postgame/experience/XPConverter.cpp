/*
 * Converts what the player has earned, one currency at a time: experience through bubbles,
 * tournament points through an animated leaderboard, puzzle pieces through an exchange. After the
 * main queue has completed, `detectState()` picks the next state from the player's rows, and each
 * conversion returns to it when it ends, until nothing is left and the machine idles. While idle,
 * changed rows ask for a new decision. `_tried` remembers where each conversion began, so that a
 * failed one isn't repeated without end.
 */
#include "postgame/experience/XPConverter.h"

#include "contract/Currency.h"
#include "core/contexts/Game.h"
#include "core/states/WhileIn.h"
#include "data/player/User.h"
#include "engine/object/Callbacks.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "engine/object/Waiting.h"
#include "events/puzzles/Puzzle.h"
#include "events/puzzles/SharedPuzzleExchange.h"
#include "events/schedule/EventSync.h"
#include "postgame/experience/LevelUpListener.h"
#include "postgame/experience/SharedPendingXP.h"
#include "postgame/leaderboard/SharedAnimatedLeaderboard.h"
#include "server/commands/catalogue/GameCommands.h"
#include "social/lobby/MainQueue.h"
#include "social/lobby/MainState.h"
#include "social/lobby/ModalLobby.h"

using namespace engine;

static std::shared_ptr<MarrowenRow> rowOf(std::string_view rowSet, int id) {
    const auto rows = Game::Me()->getRowSet(rowSet);
    return rows ? rows->get({id}) : nullptr;
}

static int amountOf(int currency, std::string_view column = "amount") {
    const auto row = rowOf("currencies", currency);
    return row ? row->getInt(column) : 0;
}

// With 12 points in `amount` and 9 in `amount_c`, 3 are still to be converted, which makes 3
// bubbles.
static int pendingExperience() {
    return amountOf(Currency::Experience) - amountOf(Currency::Experience, "amount_c");
}

static bool isPuzzleClaimed() {
    const auto event = EventSync::Current(EventType::Puzzle);
    return event && Puzzle(*event).hasClaimed();
}

struct XPConverter::StateBooting : ParentState<XPConverter> {
    void enter(const ValueMap &) override {
        GetComponent<MainQueue>()->whenCompleted(_m.get(), [converter = _m] { converter->detectState(); });
    }
};

// Decides anew after a change of one of the three rows, as soon as nothing else goes on.
struct XPConverter::StateIdle : ParentState<XPConverter> {
    void enter(const ValueMap &) override {
        // The machine idles either because nothing was left or because something else was going
        // on. In the second case no row need change again, so the decision has to be made up for
        // later.
        _mustDecide = _m->isBusyElsewhere();
        for (const int currency : {Currency::Experience, Currency::TournamentPoints, Currency::PuzzlePieces})
            if (const auto row = rowOf("currencies", currency))
                row->onUpdate.listen(this, [this, currency](const auto &) { changed(currency); });
    }
    void changed(int currency) {
        if (currency == Currency::PuzzlePieces && isPuzzleClaimed())
            return;
        // A change is a reason to try again even if the amount equals the one that failed before.
        _m->_tried.erase(currency);
        // Just noted here and acted on in `onFrame()`, so several changes before the next frame
        // lead to one decision.
        _mustDecide = true;
    }
    void onFrame() override {
        if (_mustDecide && !_m->isBusyElsewhere())
            _m->detectState();
    }

    bool _mustDecide = false;
};

struct XPConverter::StatePlayerXP : ParentState<XPConverter> {
    void enter(const ValueMap &) override {
        _pending = pendingExperience();
        // Counts answers without asking whether they succeeded, as a failed one must not keep the
        // machine here. With 3 bubbles the count goes 2, 1, 0, and the last answer leaves the
        // state.
        const auto converted = whileIn(*this, [this](const auto &) {
            if (--_pending == 0)
                _m->detectState();
        });
        // Each bubble sends its own request when it arrives, so answers may come while others are
        // still drifting.
        for (int i = 0; i < _pending; ++i)
            _bubbles.push_back(SharedPendingXP::Make([converted] { Server::PlayerConvertXP{converted}; }));
        _lobby = Scene::first<ModalLobby>();
        if (_lobby)
            _step = _lobby->hookBeforePlay.add(this, [this](const Hook::Ref &run) { collectAll(run); });
    }
    // Play waits for the level that the experience may bring, but not for a slow server.
    void collectAll(const Hook::Ref &run) {
        constexpr float longestWait = 2;
        // Shared by the longest wait and by `exit()`, whichever comes first; the run must not be
        // resumed twice.
        _goOn = once([run] { run->resume(); });
        // Tied to the lobby and not to this state, since the run has to go on even if the state is
        // left in the meantime.
        after(longestWait, _lobby.get(), _goOn);
        for (const auto &bubble : _bubbles)
            if (bubble)
                bubble->tapMe();
    }
    void exit() override {
        if (!_lobby)
            return;
        // The short delay gives the last answer time to reach the `LevelUpListener`, whose step
        // comes after this one and holds the run if a level is due.
        if (_goOn)
            after(0.15f, _lobby.get(), _goOn);
        // Each entry adds a step of its own, so one that stayed would go on reacting to Play after
        // this state has ended.
        _lobby->hookBeforePlay.remove(_step);
    }

    int _pending = 0; // bubbles that the server hasn't answered for
    std::vector<Ref<SharedPendingXP>> _bubbles;
    Ref<ModalLobby> _lobby;
    Hook::Registration _step;
    std::function<void()> _goOn; // of a tap on Play
};

struct XPConverter::StateTournamentXP : ParentState<XPConverter> {
    void enter(const ValueMap &) override {
        Game::Me()->forgetTierInfo();
        // The points are read while the request is being built, as the answer may change the row
        // and the climb needs the amount from before.
        Server::PlayerConvertTournamentPoints(
            {_m.handle(),
             [converter = _m, points = amountOf(Currency::TournamentPoints)](const ServerRequest::Ref &request) {
                 request->succeeded() ? showClimb(*converter, points) : converter->detectState();
             }});
    }
    // Static and given the converter, because it may be run again much later from a callback of
    // the lobby. Its ways out lead to `finish()`, without which the machine would stay in this
    // state.
    static void showClimb(XPConverter &converter, int points) {
        const auto tournament = EventSync::Current(EventType::SoloTournament);
        SharedAnimatedLeaderboard::MakeForCurrentEvent(
            EventType::SoloTournament, float(points), &converter,
            [&converter, points, tournament](const Ref<SharedAnimatedLeaderboard> &board) {
                // The player may have opened a page meanwhile, and stay there until all this is out of date.
                const auto lobby = converter.object().component<MainState>();
                if (lobby && !lobby->isLobbyInFront()) {
                    // The board isn't kept for later: once the lobby is in front again, a new one
                    // is made with the same points.
                    board->object().destroy();
                    return lobby->whenLobbyIsInFront(&converter, [&converter, points, tournament] {
                        converter._tried.clear(); // as much as before may have come once more
                        // Compared with the tournament that ran when the board was asked for. If
                        // another or none is current by then, the climb is left out and just the
                        // end is carried out.
                        const bool isOver = EventSync::Current(EventType::SoloTournament) != tournament;
                        isOver ? finish(converter) : showClimb(converter, points);
                    });
                }
                board->hookEnd.add(&converter, [&converter](const Hook::Ref &run) {
                    run->resume();
                    finish(converter);
                });
            },
            [&converter] { finish(converter); });
    }
    static void finish(XPConverter &converter) {
        if (const auto lobby = Scene::first<ModalLobby>())
            lobby->loadStanding();
        converter.detectState();
    }
};

struct XPConverter::StatePuzzleConversion : ParentState<XPConverter> {
    void enter(const ValueMap &) override {
        // The exchange may outlast the converter, so the reference is tested when it calls back.
        SharedPuzzleExchange::Make([converter = _m] {
            if (converter)
                converter->detectState();
        });
    }
};

REGISTER(XPConverter, MonoStateMachine) {
    method("isDone", &XPConverter::isDone);
    state<StateBooting>("StateBooting");
    state<StateIdle>("StateIdle");
    state<StatePlayerXP>("StatePlayerXP");
    state<StateTournamentXP>("StateTournamentXP");
    state<StatePuzzleConversion>("StatePuzzleConversion");
}

void XPConverter::started() {
    toState<StateBooting>();
}

bool XPConverter::isDone() const {
    const auto idle = std::dynamic_pointer_cast<StateIdle>(state());
    // Idling alone isn't enough: with a decision still open, a conversion may start as soon as the
    // lobby is free.
    return idle && !idle->_mustDecide;
}

// The order sets the priority. With 3 points of experience and 50 tournament points, the bubbles
// come first, and their end leads back here for the leaderboard. `takeUp()` must stay last in each
// condition, because it records an attempt: called while busy or with nothing to convert, it would
// mark one that never took place.
void XPConverter::detectState() {
    const int points = amountOf(Currency::TournamentPoints), pieces = SharedPuzzleExchange::WaitingPieces();
    if (isBusyElsewhere())
        toState<StateIdle>();
    else if (pendingExperience() > 0 && takeUp(Currency::Experience, amountOf(Currency::Experience, "amount_c")))
        toState<StatePlayerXP>();
    else if (points > 0 && takeUp(Currency::TournamentPoints, points))
        toState<StateTournamentXP>();
    else if (pieces > 0 && takeUp(Currency::PuzzlePieces, pieces))
        toState<StatePuzzleConversion>();
    else
        toState<StateIdle>();
}

// While answers are held back the rows aren't the truth, a level-up has the screen to itself, and nothing is shown over
// a page that the player has opened.
bool XPConverter::isBusyElsewhere() const {
    const auto levelUp = object().component<LevelUpListener>();
    const auto lobby = object().component<MainState>();
    return ServerRequest::ProcessResponsesPaused() || (levelUp && levelUp->isPending()) ||
           (lobby && !lobby->isLobbyInFront());
}

// False when the last conversion of that currency began at the same point, and so came to nothing.
bool XPConverter::takeUp(int currency, int progress) {
    // Experience is measured by what has been converted. Starting at 9 with 3 pending, a run in
    // which all fail finds 9 again and yields false; one that reached 11 differs, is noted, and
    // the last point gets another try. For the other two the measure is the amount still waiting.
    const auto [tried, isFirst] = _tried.try_emplace(currency, progress);
    return isFirst || std::exchange(tried->second, progress) != progress;
}
