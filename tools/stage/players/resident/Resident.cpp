/*
 * Lives through simulated days: the clock moves on to each visit, the lobby is answered until it
 * is quiet, games are played to their end and errands follow. The work in the lobby rests on
 * answering one thing at a time and being told whether there was one, which is repeated until
 * nothing has come up for a while, or until a table is reached. Each stage ends with a booking in
 * the diary, so that gains are credited to what brought them. Waiting too long throws a Failure,
 * and each evening the game's rows are compared with the server's.
 */
#include "tools/stage/players/resident/Resident.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/tables/TypeRow.h"
#include "engine/base/Time.h"
#include "engine/device/Screen.h"
#include "engine/object/Scene.h"
#include "engine/value/Random.h"
#include "game/round/PlayState.h"
#include "postgame/minigames/SharedPostGameQuickDraw.h"
#include "postgame/sequence/PostGameChoice.h"
#include "social/lobby/MainState.h"
#include "social/lobby/ModalLobby.h"
#include "tests/support/Sight.h"
#include "tools/stage/Stage.h"
#include "tools/stage/checks/Audit.h"
#include "tools/stage/players/CardPlayer.h"
#include "tools/stage/players/Following.h"
#include "tools/stage/players/Shooter.h"
#include "tools/stage/players/resident/Saddlebag.h"
#include "ui/modals/MonoModal.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

using namespace engine;

namespace stage {

namespace {

// In seconds, like the UTC time that they are added to.
constexpr double day = 24 * 60 * 60, hour = 60 * 60;
constexpr double firstVisit = 8 * hour, lastVisit = 20 * hour; // after midnight
constexpr double longestArrival = 240;                         // game seconds
constexpr double calm = 3;                                     // so long the lobby lies still

// The values follow the order of Habit's fields, and the last two are true where they are left
// out. The games are for a whole day: keen plays 15 in 3 visits, so 5 in each. Sleepless differs
// from keen just in leaving the game open between visits.
constexpr Habit habits[] = {
    {"keen", 1, 3, 15, true},       {"casual", 1, 1, 4, true},         {"rare", 3, 1, 6, true},
    {"sleepless", 1, 3, 15, false}, {"thrifty", 1, 1, 4, true, false}, {"lavish", 1, 1, 4, true, true, false},
};

// What ends a dialog, the best answer first. Nothing here pays.
constexpr std::string_view answers[] = {
    "buttonGuest",  "buttonEnter",
    "buttonAccept", "claim",
    "claimReward",  "collect",
    "continue",     "accept",
    "scrap",        "buttonEnjoying",
    "star5",        "buttonShareLater",
    "start",        "modalCupidEducation/join",
    "decorate",     "okay",
    "noThanks",     "buttonCancel",
    "buttonSkip",   "leave",
    "buttonClose",  "callbackCancel",
    "close",        "buttonBack",
};

// Null if the part lies on no dialog, which note() accepts.
Ref<MonoModal> dialogAround(const SceneObject &part) {
    for (const Ref<MonoModal> &dialog : Scene::all<MonoModal>())
        if (part.isBelow(dialog->object()))
            return dialog;
    return nullptr;
}

} // namespace

// The reference points into the constant table, so a Resident can keep it for as long as he lives.
const Habit &habitNamed(const std::string &name) {
    const auto habit = std::ranges::find(habits, name, &Habit::name);
    if (habit == std::end(habits))
        throw Failure("there is no habit " + name + "; there are keen, casual, rare, sleepless, thrifty and lavish");
    return *habit;
}

void Resident::live(int days) {
    _stage.run();
    for (int number = 1; number <= days; ++number) {
        // The first day is always played. With 3 days between, the next are 4 and 7; the days in
        // between pass while he sleeps until the next visit.
        if ((number - 1) % _habit.daysBetween == 0)
            spendDay(number);
        std::fflush(stdout);
    }
    _diary.summarise();
    _tally.print();
}

void Resident::spendDay(int number) {
    _diary.beginDay(number);
    _tally.beginDay(number);
    // The clock still stands on the last day played, so its midnight is moved on by the days
    // between. On the first day it stays at today's.
    const double midnight = std::floor(Time::utc() / day) * day + (number == 1 ? 0 : day * _habit.daysBetween);
    for (int visits = 0; visits < _habit.visits; ++visits) {
        // Spreads the visits evenly: three come at 8, 14 and 20 o'clock, each with up to an hour
        // added. A single one comes at 14, and has its own case because the division would be by
        // zero.
        const double share = _habit.visits == 1 ? 0.5 : double(visits) / (_habit.visits - 1);
        sleepUntil(midnight + std::lerp(firstVisit, lastVisit, share) + _stage.chance().decimal(0, hour));
        // Whole numbers: a remainder would be dropped, so a day's games should be a multiple of
        // its visits.
        visit(_habit.games / _habit.visits);
    }
    _diary.endDay();
    _tally.endDay();
    // News may still be on their way to the game.
    std::vector<std::string> differences;
    // Each try overwrites the list, so when the time runs out it holds the latest comparison. The
    // diary has been printed by then, and the day can be read even if the complaints end the run.
    driver().stepUntil([&] { return (differences = disagreements(_stage.run().server())).empty(); }, 5);
    for (const std::string &difference : differences)
        _stage.complaints().add(difference);
    _stage.complaints().raise();
}

// Most phones forget the game over hours, but not all do.
void Resident::sleepUntil(double utc) {
    // A visit that took longer than planned may have passed the next one's time, which then begins
    // at once.
    const double pause = utc - Time::utc();
    if (pause <= 0)
        return;
    if (_habit.closesGame && _stage.chance().whole(0, 4) > 0)
        _stage.restart(_stage.chance().whole(0, 4) == 0, pause);
    else
        driver().skip(pause);
}

void Resident::visit(int games) {
    const auto others = driver().onTimePassing;
    // The tally looks each time that time passes, after the handler that was there before. That
    // one is put back at the end, or each visit would wrap the last one's.
    driver().onTimePassing = [this, others](double seconds, bool isSkipped) {
        if (others)
            others(seconds, isSkipped);
        _tally.look();
    };
    _diary.beginVisit();
    // While this is set, answered dialogs count as pop-ups of the visit and what they pay is
    // booked as the welcome. The same dialogs after a game don't.
    _isSettlingIn = true;
    settleIn();
    _isSettlingIn = false;
    _diary.book("welcome");
    for (int left = games; left > 0; --left) {
        // After a game that led straight on to the next, the table may still be open, and prizes
        // are in the lobby.
        if (!Game::Context<PlayState>())
            collectPrizes();
        // The last game goes back to the lobby, where the errands begin.
        playGame(left > 1 && _stage.chance().whole(0, 3) > 0);
    }
    settleIn();
    runErrands();
    driver().onTimePassing = others;
}

// --- The lobby ---

void Resident::settleIn() {
    const double begin = Time::unscaled();
    // Calm has to last: six half seconds in a row make the 3, and an answer or any unrest starts
    // the count again. With a table open the loop ends at once, so whoever needs the lobby must
    // first wait until the game is gone.
    for (double calmFor = 0; calmFor < calm && !Game::Context<PlayState>();) {
        if (Time::unscaled() - begin > longestArrival)
            throw Failure("the lobby doesn't come to rest");
        if (answer()) {
            calmFor = 0;
            continue;
        }
        driver().step(0.5);
        calmFor = isCalm() ? calmFor + 0.5 : 0;
    }
    lookAround();
}

// An idle state isn't enough: the button to play must be within reach and no XP pending, or a
// dialog or reward may be about to come.
bool Resident::isCalm() const {
    const auto state = Game::Context<MainState>();
    return state && state->inWords() == "StateIdle" && state->isLobbyInFront() && Driver::tapPoint("buttonPlay") &&
           !sees("sharedPendingXP");
}

// Says whether there was something to answer.
bool Resident::answer() {
    // Guidance goes first, even in a calm lobby.
    if (const auto point = guidedPoint()) {
        driver().step(0.4);
        tap(*point);
        driver().step(0.4);
        return true;
    }
    if (tapIfSeen("sharedPendingXP") || tapIfSeen("sharedToast/StateAction"))
        return true;
    // In a calm lobby nothing needs an answer, and a button there that shares a name with one on
    // the list is left alone.
    if (isCalm())
        return false;
    // The names are the outer loop, so their order holds across all open dialogs: "claim" on one
    // is tapped before "close" on another.
    for (const std::string_view name : answers)
        for (const SceneObject *button : sight::find(name, sight::isSeen)) {
            // Looked up before the tap, which may close the dialog.
            const Ref<MonoModal> dialog = dialogAround(*button);
            const auto point = sight::tapPoint(*button);
            if (!point || dialog.as<ModalLobby>())
                continue;
            note(dialog);
            tap(*point);
            driver().step(1);
            // Before the first login there may be no player, and booking reads his purse.
            if (_isSettlingIn && Game::Me())
                _diary.book("welcome");
            return true;
        }
    return false;
}

// Not the terms before the first game, and not what a claim has paid.
void Resident::note(const Ref<MonoModal> &dialog) {
    // A dialog that takes several taps in a row counts once. It is remembered even when it isn't
    // written down.
    if (!dialog || dialog == _answered)
        return;
    _answered = dialog;
    if (_isSettlingIn && Game::Context<MainState>() && dialog->object().name() != "modalItemReceived")
        _diary.popUp(std::string(dialog->object().name()));
}

// The diary gets the name without "place", so "placeClub" becomes "Club".
void Resident::lookAround() {
    for (const char *place : {"placeTournament", "placeEventBanner", "placeSeasonalPromo", "placeClub", "placePuzzle",
                              "placeMissions", "placeLevelArc", "placeWinsPrize", "placeTimePrize"})
        if (sees(place))
            _diary.discover(place + std::string_view("place").size());
}

// --- Games ---

void Resident::playGame(bool playsOn) {
    goToTable();
    Saddlebag saddlebag(driver(), _stage.chance(), _habit);
    CardPlayer player(driver());
    // Called while the cards are played: guidance comes first, then the shooting gallery, then
    // help from the saddlebag. The result says whether something was done.
    player.onOccasion = [&] {
        if (guidedPoint())
            return answer();
        return shootAtTargets() || saddlebag.help();
    };
    // Taken before playing, because the result is read from it afterwards.
    const auto game = Game::Context<PlayState>();
    _tally.beginGame(*game);
    player.playToEnd();
    if (!game || !game->levelRow())
        throw Failure("the game has gone without a result");
    _tally.endGame(*game);
    _diary.game(game->levelRow()->getInt("id"), game->won());
    _diary.book("games");
    driver().tap(playsOn ? "buttonNext" : "buttonLobby");
    if (!playsOn) {
        // settleIn() returns at once while a game is there, so the table must be gone first. When
        // he plays on, goToTable() does the waiting.
        driver().stepUntil([] { return !Game::Context<PlayState>(); }, 20);
        settleIn();
        _diary.book("return");
    }
}

// Not at the very middle each time. Says whether the shooting gallery was open.
bool Resident::shootAtTargets() {
    constexpr float worstAim = 70;
    if (!Scene::first<SharedPostGameQuickDraw>())
        return false;
    // The shots are fired in the condition, each with a new aim, until the shooter says that it is
    // over.
    for (Shooter shooter(driver()); shooter.shoot(float(_stage.chance().decimal(5, worstAim)), 5);) {
    }
    return true;
}

void Resident::goToTable() {
    // A decided game, or one that still offers a choice after its end, is no table to play at.
    const auto isAtTable = [] {
        const auto game = Game::Context<PlayState>();
        return game && !game->isDecided() && !Scene::first<PostGameChoice>();
    };
    // Each round adds half a second, also one that tapped something, so this gives up after about
    // 480 rounds whatever time they took.
    for (double waited = 0; !isAtTable(); waited += 0.5) {
        if (waited > longestArrival)
            throw Failure("the way to the table is barred");
        if (!tapIfSeen("buttonPlay") && !answer())
            driver().step(0.5);
    }
}

// --- Taps ---

// Points are the engine's, with y up.
void Resident::tap(glm::vec2 point) {
    // The driver counts y from the top: on a screen 1000 high, a y of 300 becomes 700.
    driver().tap({point.x, float(Screen::size().y) - point.y});
}

// Being seen doesn't mean that it can be tapped; for that, tapIfSeen() asks for a point.
bool Resident::sees(std::string_view path) {
    return !sight::find(path, sight::isSeen).empty();
}

// Without a point nothing is tapped and the answer is false, so callers can try one path after
// another.
bool Resident::tapIfSeen(std::string_view path) {
    return Driver::tapPoint(path) && driver().tap(path);
}

Driver &Resident::driver() {
    return _stage.driver();
}

} // namespace stage
