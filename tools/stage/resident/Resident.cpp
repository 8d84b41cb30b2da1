/*
 * Lives through a number of days as a player of a given habit, by tapping what is on the screen.
 * live() picks the days, spendDay() spreads the visits over each, and visit() settles in the
 * lobby, plays games and runs errands. Nearly all of it leans on settleIn(), which answers dialogs
 * and guides until the lobby lies still; errands begin from there and come back to it through
 * goBack(). What happens on the way goes into the diary, and a lobby or table that can't be
 * reached ends in a Failure.
 */
#include "tools/stage/resident/Resident.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "data/tables/Currency.h"
#include "data/tables/TypeRow.h"
#include "engine/base/Time.h"
#include "engine/device/Screen.h"
#include "engine/object/Scene.h"
#include "engine/value/Random.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/round/PlayState.h"
#include "postgame/sequence/PostGameChoice.h"
#include "shop/cells/ChickletShopTile.h"
#include "social/lobby/MainState.h"
#include "social/lobby/ModalLobby.h"
#include "tests/support/Sight.h"
#include "tools/stage/Audit.h"
#include "tools/stage/CardPlayer.h"
#include "tools/stage/Following.h"
#include "tools/stage/Stage.h"
#include "tools/stage/resident/Saddlebag.h"
#include "ui/binding/TieInDispatcher.h"
#include "ui/modals/MonoModal.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

using namespace engine;

namespace stage {

namespace {

constexpr double day = 24 * 60 * 60, hour = 60 * 60;
constexpr double firstVisit = 8 * hour, lastVisit = 20 * hour; // after midnight
constexpr double longestArrival = 240;                         // game seconds
constexpr double calm = 3;                                     // so long the lobby lies still

// The sleepless one differs from the keen one only in the last field.
constexpr Habit habits[] = {
    {"keen", 1, 3, 15, true},
    {"casual", 1, 1, 4, true},
    {"rare", 3, 1, 6, true},
    {"sleepless", 1, 3, 15, false},
};

// What ends a dialog, the best answer first. Nothing here pays.
constexpr std::string_view answers[] = {
    "buttonGuest",    "buttonAccept",
    "claim",          "collect",
    "continue",       "accept",
    "scrap",          "buttonEnjoying",
    "star5",          "buttonShareLater",
    "start",          "decorate",
    "notYet",         "modalCupidEducation/join",
    "okay",           "noThanks",
    "buttonCancel",   "buttonSkip",
    "leave",          "buttonClose",
    "callbackCancel", "close",
    "buttonBack",
};

// Null for a button that lies in no dialog; answer() still taps such a button, and note() passes
// over it.
Ref<MonoModal> dialogAround(const SceneObject &part) {
    for (const Ref<MonoModal> &dialog : Scene::all<MonoModal>())
        if (part.isBelow(dialog->object()))
            return dialog;
    return nullptr;
}

} // namespace

const Habit &habitNamed(const std::string &name) {
    const auto habit = std::ranges::find(habits, name, &Habit::name);
    if (habit == std::end(habits))
        throw Failure("there is no habit " + name + "; there are keen, casual, rare and sleepless");
    return *habit;
}

void Resident::live(int days) {
    _stage.run();
    for (int number = 1; number <= days; ++number) {
        // The first day always has visits. With 3 days between, he plays on days 1, 4 and 7.
        if ((number - 1) % _habit.daysBetween == 0)
            spendDay(number);
        std::fflush(stdout);
    }
    _diary.summarise();
}

void Resident::spendDay(int number) {
    _diary.beginDay(number);
    // Counts from the midnight before the present moment, so the clock must still be in the day of
    // the last visit when the next day is planned. Visits begin by 21:00 at the latest, which
    // leaves three hours for that.
    const double midnight = std::floor(Time::utc() / day) * day + (number == 1 ? 0 : day * _habit.daysBetween);
    for (int visits = 0; visits < _habit.visits; ++visits) {
        // Three visits get shares 0, 0.5 and 1, thus 8:00, 14:00 and 20:00, each up to an hour
        // later by chance. A single visit falls in the middle, which also avoids dividing by zero.
        const double share = _habit.visits == 1 ? 0.5 : double(visits) / (_habit.visits - 1);
        sleepUntil(midnight + std::lerp(firstVisit, lastVisit, share) + _stage.chance().decimal(0, hour));
        // A whole division: 15 games over 3 visits make 5 each, and a remainder would be dropped.
        visit(_habit.games / _habit.visits);
    }
    _diary.endDay();
    for (const std::string &difference : disagreements(_stage.run().server()))
        _stage.complaints().add(difference);
    _stage.complaints().raise();
}

// Most phones forget the game over hours, but not all do.
void Resident::sleepUntil(double utc) {
    // On the first day the clock may be past the planned hour already; then the visit starts at
    // once.
    const double pause = utc - Time::utc();
    if (pause <= 0)
        return;
    // A habit that doesn't close the game makes no draw here and just lets the time pass. The
    // second draw only chooses the kind of restart, and the pause goes along with either.
    if (_habit.closesGame && _stage.chance().whole(0, 4) > 0)
        _stage.restart(_stage.chance().whole(0, 4) == 0, pause);
    else
        driver().skip(pause);
}

void Resident::visit(int games) {
    _diary.beginVisit();
    // Only during this first settling in does answer() book its taps as part of the welcome and
    // note() count dialogs as pop-ups.
    _isSettlingIn = true;
    settleIn();
    _isSettlingIn = false;
    _diary.book("welcome");
    for (int left = games; left > 0; --left) {
        // After a game that led straight to the next there is still a PlayState, and no lobby to
        // collect in.
        if (!Game::Context<PlayState>())
            collectPrizes();
        // The last game never plays on, so that the visit ends in the lobby, where the errands
        // are.
        playGame(left > 1 && _stage.chance().whole(0, 3) > 0);
    }
    settleIn();
    runErrands();
}

// --- The lobby ---

void Resident::settleIn() {
    const double begin = Time::unscaled();
    // Calm has to last: six quiet steps of 0.5 make the 3 seconds, and an answer or any unrest
    // starts the count again. A game that begins meanwhile, as a guide may cause, ends the wait
    // too.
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

// An idle state alone isn't enough: the lobby must be in front, the play button within reach and
// no pending XP in sight.
bool Resident::isCalm() const {
    const auto state = Game::Context<MainState>();
    return state && state->inWords() == "StateIdle" && state->isLobbyInFront() && Driver::tapPoint("buttonPlay") &&
           sight::find("sharedPendingXP", sight::isSeen).empty();
}

// Says whether there was something to answer.
bool Resident::answer() {
    // A guide goes before everything else, then pending XP, and only then the buttons of dialogs.
    if (const auto point = guidedPoint()) {
        driver().step(0.4);
        tap(*point);
        driver().step(0.4);
        return true;
    }
    if (tapIfSeen("sharedPendingXP"))
        return true;
    // A lobby at rest is left alone, even if it shows a button with one of the names below.
    if (isCalm())
        return false;
    // The outer loop goes by name, so a better answer wins wherever it stands on the screen. With
    // "claim" and "close" both in sight, "claim" is tapped.
    for (const std::string_view name : answers)
        for (const SceneObject *button : sight::find(name, sight::isSeen)) {
            const Ref<MonoModal> dialog = dialogAround(*button);
            const auto point = sight::tapPoint(*button);
            // A button that is seen but can't be tapped is passed over, and so are those of the
            // ModalLobby.
            if (!point || dialog.as<ModalLobby>())
                continue;
            // Comes before the tap, which may close the dialog whose name is noted.
            note(dialog);
            tap(*point);
            driver().step(1);
            // Early in the first start there may be no user yet.
            if (_isSettlingIn && Game::Me())
                _diary.book("welcome");
            return true;
        }
    return false;
}

// Not the terms before the first game, and not what a claim has paid.
void Resident::note(const Ref<MonoModal> &dialog) {
    // A dialog that takes several taps is noted once, as long as no other is answered in between.
    if (!dialog || dialog == _answered)
        return;
    _answered = dialog;
    if (_isSettlingIn && Game::Context<MainState>() && dialog->object().name() != "modalItemReceived")
        _diary.popUp(std::string(dialog->object().name()));
}

void Resident::lookAround() {
    for (const char *place : {"placeTournament", "placeEventBanner", "placeSeasonalPromo", "placeClub", "placePuzzle",
                              "placeMissions", "placeLevelArc", "placeWinsPrize", "placeTimePrize"})
        if (!sight::find(std::string(place), sight::isSeen).empty())
            _diary.discover(place + std::string_view("place").size());
}

// --- Errands ---

void Resident::runErrands() {
    // Each errand does nothing if its button isn't in sight. Shopping follows the claims, so
    // whatever they have paid is in the purse by then.
    collectPrizes();
    claimMissions();
    solvePuzzle();
    claimAtEvents();
    openLetters();
    seeTheClub();
    claimAchievements();
    goShopping();
    lookAround();
}

void Resident::collectPrizes() {
    for (const char *prize :
         {"sharedTimePrizes/collect", "sharedPeriodicPrizes/collect", "sharedLevelArcNodeFinal/gift"})
        if (tapIfSeen(prize)) {
            driver().step(1);
            // What a prize opens is answered before the next one is tried.
            settleIn();
            _diary.book("prizes");
        }
}

void Resident::claimMissions() {
    if (sight::find("missionsSign/waiting", sight::isSeen).empty() || !tapIfSeen("missionsSign"))
        return;
    takeAll("modalMissions/claim");
    goBack();
    _diary.book("missions");
}

void Resident::solvePuzzle() {
    if (!tapIfSeen("sharedPuzzleLobby/ready"))
        return;
    takeAll("modalPuzzle/claim");
    goBack();
    _diary.book("puzzle");
}

void Resident::claimAtEvents() {
    constexpr int mostPanels = 8;
    if (!tapIfSeen("buttonEvents"))
        return;
    driver().step(1.5);
    // Ends at the last panel, where there is no next button, and after eight in any case, should
    // the panels go round.
    for (int panel = 0; panel < mostPanels; ++panel) {
        takeAll("ladder/StateReady");
        takeAll("turnIn");
        if (!tapIfSeen("modalEvents/next"))
            break;
        driver().step(0.7);
    }
    goBack();
    _diary.book("events");
}

void Resident::openLetters() {
    if (sight::find("lettersWaiting", sight::isSeen).empty() || !tapIfSeen("buttonMessages"))
        return;
    takeAll("buttonOpen");
    goBack();
    _diary.book("letters");
}

void Resident::claimAchievements() {
    // The menu may be open already when the button in it fails to appear, so even the early way
    // out goes back to the lobby.
    if (!tapIfSeen("buttonHamburger") || !driver().until("buttonAchievements", 3) || !tapIfSeen("buttonAchievements"))
        return goBack();
    takeAll("modalAchievements/claim");
    goBack();
    _diary.book("achievements");
}

// He keeps his power-ups in stock, pays with what he has most of, and spends the rest on card backs.
void Resident::goShopping() {
    constexpr int handOfPacks = 602, crateOfPacks = 603, undos = 605, wildCards = 606; // rows of "shop_items"
    constexpr int clubCards = 503, wildsOfClub = 505, packsOfClub = 506;
    const auto owned = [](std::initializer_list<int> powerUps) {
        int sum = 0;
        for (const int each : powerUps)
            sum += PowerupCatalogue::owned(each);
        return sum;
    };
    // The chain stops at the first purchase made, and the last amount is what must be in the
    // purse. With 900 coins, 5 club cash and 50 gems the first three fail, and the last buys the
    // hand of packs with coins after all; with 20 club cash the second would do.
    if (owned({PowerupId::Reveal, PowerupId::DoublePoints, PowerupId::Shot, PowerupId::DoubleShot,
               PowerupId::HandfulOfCards, PowerupId::RewardHerd, PowerupId::EventHerd}) <= 5)
        buy(handOfPacks, Currency::Coins, 1500) || buy(packsOfClub, Currency::ClubCash, 14) ||
            buy(crateOfPacks, Currency::Gems, 100) || buy(handOfPacks, Currency::Coins, 700);
    if (owned({PowerupId::WildCard}) <= 1)
        buy(wildsOfClub, Currency::ClubCash, 8) || buy(wildCards, Currency::Gems, 32);
    if (owned({PowerupId::Undo}) <= 1)
        buy(undos, Currency::Coins, 175);
    // Doesn't depend on the stock: whenever there are 60 club cash left, they go here.
    buy(clubCards, Currency::ClubCash, 60);
    goBack();
    _diary.book("shop");
    if (!sight::find("cardBack/newCardBack", sight::isSeen).empty() && tapIfSeen("cardBack")) {
        driver().step(1);
        if (tapIfSeen("chickletCardBacks/buy"))
            driver().step(1);
        goBack();
        _diary.book("card back");
    }
}

// Says whether he did: not without so much of that currency.
bool Resident::buy(int item, int currency, int least) {
    // A currency without a row counts as none.
    const auto purse = (*Game::Me())["currencies"]->get({currency});
    if (!purse || purse->getInt("amount") < least)
        return false;
    // The shop stays open between purchases, so only the first one has to open it; goShopping()
    // closes it at the end.
    if (sight::find("modalShop", sight::isSeen).empty()) {
        tapIfSeen("buttonShop");
        driver().step(1.5);
    }
    for (const auto &tile : Scene::all<ChickletShopTile>()) {
        // The tile is known by the row last bound to it, not by its place in the shop.
        const auto offer = tile->object().component<TieInDispatcher>()->lastDataSource();
        if (!offer || !offer->type() || offer->type()->id() != item)
            continue;
        const auto button = tile->find("buy");
        // Pulls the list up by 300 at a time until the button can be tapped, and gives up after 12
        // pulls.
        for (int pull = 0; pull < 12 && !sight::tapPoint(*button); ++pull) {
            driver().drag({1200, 800}, {1200, 500}, 0.4);
            driver().step(0.7);
        }
        // Tells whether the tap was made, and with false the caller's chain tries the next offer.
        const bool isBought = driver().tapObject(button);
        driver().step(2);
        return isBought;
    }
    return false;
}

void Resident::seeTheClub() {
    if (sight::find("placeClub", sight::isSeen).empty())
        return;
    if (!Game::Me()->getInt("alliance"))
        return joinClub();
    if (sight::find("sharedLobbyClub/counter", sight::isSeen).empty() || !tapIfSeen("sharedLobbyClub"))
        return;
    driver().step(2);
    // The counter can be in sight and show "0", so seeing it isn't enough.
    const auto canDraw = [this] {
        return !sight::find("drawsAvailable", sight::isSeen).empty() && !driver().shows("drawsAvailable", "0");
    };
    // One tap a round, with the guide first and a new draw last, so what a draw brings is dealt
    // with before the next. If nothing is ever found it ends after eight half seconds; after a tap
    // seven are enough, since the loop's own step makes the 0 a 1.
    for (int idle = 0; idle < 8; ++idle)
        if ((guidedPoint() && answer()) || tapIfSeen("modalItemReceived/claim") || tapIfSeen("buttonSkip") ||
            tapIfSeen("buttonAccept") || tapIfSeen("buttonTurnInCollection") || tapIfSeen("buttonTurnInStacks") ||
            (canDraw() && tapIfSeen("buttonDraw")))
            idle = 0;
        else
            driver().step(0.5);
    goBack();
    _diary.book("club");
}

void Resident::joinClub() {
    if (!tapIfSeen("sharedLobbyClub"))
        return;
    driver().step(2);
    // Whether or not there was a club to join, he goes back to the lobby.
    tapIfSeen("chickletAllianceSearch/join");
    driver().step(2);
    goBack();
    _diary.book("club");
}

// --- Games ---

void Resident::playGame(bool playsOn) {
    goToTable();
    Saddlebag saddlebag(driver(), _stage.chance());
    CardPlayer player(driver());
    // Guides come before power-ups: while one points somewhere, the saddlebag isn't asked. The
    // function refers to locals of this method, which live until playToEnd() has returned.
    player.onOccasion = [&] {
        if (guidedPoint())
            return answer();
        return saddlebag.help();
    };
    player.playToEnd();
    // The result has to be read before the tap below, which leaves this game.
    const auto game = Game::Context<PlayState>();
    if (!game || !game->levelRow())
        throw Failure("the game has gone without a result");
    _diary.game(game->levelRow()->getInt("id"), game->won());
    _diary.book("games");
    driver().tap(playsOn ? "buttonNext" : "buttonLobby");
    if (!playsOn) {
        // The PlayState must be gone first, as settleIn() ends at once while there is one.
        driver().stepUntil([] { return !Game::Context<PlayState>(); }, 20);
        settleIn();
        _diary.book("return");
    }
}

void Resident::goToTable() {
    // After playing on, the finished game or its closing choice may still be there; neither counts
    // as the table.
    const auto isAtTable = [] {
        const auto game = Game::Context<PlayState>();
        return game && !game->isDecided() && !Scene::first<PostGameChoice>();
    };
    // Each round counts as half a second even if it tapped and no time was stepped, so a button
    // that leads nowhere ends in a Failure after some 480 rounds.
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
    driver().tap({point.x, float(Screen::size().y) - point.y});
}

bool Resident::tapIfSeen(std::string_view path) {
    // Looks for the point first, so what can't be tapped gives false and the driver isn't asked.
    return Driver::tapPoint(path) && driver().tap(path);
}

// Each claim may open a dialog with what it pays.
void Resident::takeAll(std::string_view path) {
    constexpr int most = 20;
    driver().step(0.7);
    for (int taken = 0; taken < most && tapIfSeen(path); ++taken) {
        driver().step(1.5);
        // Clears away the rewards before the next claim, which they could cover. The limit of 20
        // keeps a claim button that never goes away from holding him forever.
        while (tapIfSeen("modalItemReceived/claim") || tapIfSeen("modalPuzzleReward/claim") ||
               tapIfSeen("modalMessage/okay"))
            driver().step(1.5);
    }
}

void Resident::goBack() {
    // Needs no way back of its own: the answers include the buttons for closing and going back,
    // and settleIn() taps them until the lobby is at rest.
    settleIn();
}

Driver &Resident::driver() {
    return _stage.driver();
}

} // namespace stage
