/*
 * Watches a running game for losses to its player and files them as complaints. The look after a
 * frame notes how busy the commands are, checks the counters and remembers a win that the server
 * owes; a reload of the scene is judged at the moment it is announced. The audit later compares
 * that debt and the rows with the server's books, so it has to wait until isAtRest says yes.
 */
#include "tools/stage/checks/Losses.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/base/Time.h"
#include "engine/value/Convert.h"
#include "game/round/PlayState.h"
#include "server/requests/ServerRequest.h"
#include "tools/stage/Stage.h"
#include "tools/stage/checks/Audit.h"

#include <algorithm>

using namespace engine;

namespace stage {

namespace {

constexpr double calm = 2; // seconds; what an answer sets off has come to its end by then

} // namespace

Losses::Losses(Stage &stage)
    : _stage(stage),
      _commands(ServerRequest::OnActiveRequestCountChanged().add(nobody,
                                                                 [this](int count) {
                                                                     _commandsUnderWay = count;
                                                                     // Every change of the count restarts the calm, even
                                                                     // for a command that begins and ends between two
                                                                     // looks.
                                                                     _lastBusy = Time::unscaled();
                                                                 })),
      _lastBusy(Time::unscaled()),
      _reloads(Game::OnBeforeSceneReload().add(nobody, [this] { onSceneReload(); })),
      _game(Game::Context<PlayState>()) {}

void Losses::look() {
    if (isBusy())
        _lastBusy = Time::unscaled();
    if (Game::Me())
        lookAtCounters();
    lookAtGame();
}

void Losses::lookAtCounters() {
    for (const char *rowSet : {"currencies", "power_ups"})
        if (const auto rows = Game::Me()->getRowSet(rowSet))
            for (const auto [key, columns] : rows->nativeData())
                if (columns["amount"].number() < 0)
                    _stage.complaints().add("the player has " + convert::toText(columns["amount"]) + " of " + rowSet +
                                            " " + std::string(key));
}

void Losses::lookAtGame() {
    const auto game = Game::Context<PlayState>();
    // Also true while there is no game, so _isWon falls once the won game has gone. The audit
    // waits for that before it settles _winsDue.
    if (!_game || game != _game) {
        _game = game;
        _isWon = false;
    }
    // The test of a level has no such sequence: it isn't reported.
    if (!_isWon && game && game->won() && game->inWords() == "StatePostGameAnimation" &&
        _stage.run().options().server.empty()) {
        _isWon = true;
        // The line may begin when the server has closed the game already.
        const bool isOpen = !_stage.run().books().rows("server")["game"].map().empty();
        // With 7 wins counted and the game still open, 8 are due; if the server has closed it and
        // counts 8, it stays at 8. The max keeps an earlier win that is still owed: 8 due and 7
        // counted make 9 after another win.
        _winsDue = std::max(_winsDue.value_or(0), winsCounted()) + (isOpen ? 1 : 0);
    }
}

void Losses::onSceneReload() {
    if (const auto game = Game::Context<PlayState>(); game && game->playArea() && !game->isDecided() && !_mayLeave)
        _stage.complaints().add("a running game has ended, though its player never said so");
}

// The permission holds only during the call, so the way must set off the reload before it returns.
void Losses::leaveGame(const std::function<void()> &way) {
    _mayLeave = true;
    way();
    _mayLeave = false;
}

bool Losses::isBusy() const {
    return _commandsUnderWay > 0 || !ServerRequest::Queue().empty() || ServerRequest::ProcessResponsesPaused();
}

// Whoever plays cards looks seldom: a command may have left since.
bool Losses::isAtRest() const {
    return Game::Me() && !isBusy() && Time::unscaled() - _lastBusy >= calm;
}

void Losses::audit() {
    const Connection way = connection();
    if (!_stage.run().options().server.empty() || (way != Connection::Good && way != Connection::Late))
        return;
    // While the won game is still there, its win may not have reached the server, so the debt
    // stays open.
    if (_winsDue && !_isWon) {
        if (const int wins = winsCounted(); wins < *_winsDue)
            _stage.complaints().add("a game was won, and the server has counted " + std::to_string(wins) +
                                    " wins in place of " + std::to_string(*_winsDue));
        // Settled either way: a missing win is told once, and the next one starts from the
        // server's own count.
        _winsDue.reset();
    }
    if (_stage.run().options().page.starts_with("dev/")) // such a page gives the game rows of its own
        return;
    for (const std::string &difference : disagreements(_stage.run().books()))
        _stage.complaints().add(difference);
}

int Losses::winsCounted() const {
    return int(convert::parseInteger(_stage.run().books().cell("stats", "wins", "c")).value_or(0));
}

} // namespace stage
