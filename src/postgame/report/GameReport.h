#pragma once

#include "engine/object/Component.h"
#include "server/requests/ServerRequest.h"

struct GameResult;

// Tells the game server how a game has ended, from the counters of the play context's other components. Exactly one
// report is sent for a game. Coins that still fly are in it, and after a win also points: see
// `LocalCoinManager::inFlight`. A component of the play context.
//
// From the game's end until the server has answered, the device keeps what there is to report. If the game is killed
// meanwhile, its next start sends that, and so does another window that begins a game.
class GameReport : public engine::Component {
    REGISTERED;

public:
    // What the server calls this game.
    void setGame(std::string game) { _game = std::move(game); }
    void beginKeeping(bool won);

    void sendWin(ServerRequest::Callback callback);
    void sendLoss(int pointsKept, ServerRequest::Callback callback);
    void sendQuit();

    // What the next cards of the draw pile bring when they are cashed out after a win.
    int pointsOfNextCards(int count) const;
    void countCashedCard() { ++_cardsCashed; } // the score has its points

    void started() override;

private:
    GameResult whatEveryEndTells() const;
    GameResult win() const;
    GameResult loss(int pointsKept) const;
    int pointsOfLoss() const;
    int cardsLeft() const;

    void keepUpToDate();
    void keep(const GameResult &result);
    void keepForGood(const GameResult &result);
    ServerRequest::Callback untilPaid(ServerRequest::Callback callback) const;

    std::string _game;
    bool _won = false;
    int _cardsRemaining = 0; // when the game was over
    int _cardsCashed = 0;
    bool _mayChange = false;
    ServerData _kept;
};
