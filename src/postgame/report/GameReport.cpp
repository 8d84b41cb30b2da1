#include "postgame/report/GameReport.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "game/cards/DrawPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/StreakManager.h"
#include "postgame/report/ChestManager.h"
#include "postgame/report/KeptReport.h"
#include "postgame/report/RewardManager.h"
#include "server/commands/catalogue/GameCommands.h"
#include "shop/currencies/LocalCoinManager.h"

using namespace engine;

REGISTER(GameReport, Component) {}

// However the player gets away from the table, a game that has ended is reported.
void GameReport::started() {
    listen(Game::OnBeforeSceneReload(), [this] {
        if (_mayChange)
            _won ? sendWin(nullptr) : sendLoss(pointsOfLoss(), nullptr);
    });
}

// --- What there is to tell ---

GameResult GameReport::whatEveryEndTells() const {
    const auto game = object().component<PlayState>();
    const auto rewards = object().component<RewardManager>();
    const auto streaks = object().component<StreakManager>();
    const auto powerups = object().component<PowerupManager>();
    const auto coins = object().component<LocalCoinManager>();
    return {.chest = object().component<ChestManager>()->chest(),
            .coinsFound = coins->getFinalCoinCount() + coins->inFlight().coins,
            .streakReward = rewards->getStampedeRewardStringWithoutXP(),
            .powerupRewards = rewards->getPowerupRewardsString(),
            .collectionPieces = rewards->collectionPieces(),
            .streakOne = streaks->streakOneCount(),
            .stampedeMode = streaks->streakTwoReached() ? 1 : 0,
            .gemsSpent = game->gemsSpentThisGame(),
            .coinsSpent = game->coinsSpentThisGame(),
            .pocketCardsUsed = powerups->pocketThisLevel(),
            .wildCardsUsed = powerups->wildsUsedThisLevel(),
            .undosUsed = powerups->undoThisLevel(),
            .otherPowerupsUsed = powerups->powerUpsUsed(),
            .quickDrawsUsed = powerups->quickDrawsUsed(),
            .started = _game};
}

// With the points that still fly, and those of all cards that are still to be cashed out.
GameResult GameReport::win() const {
    GameResult result = whatEveryEndTells();
    const auto score = object().component<ScoreManager>();
    const int toCome =
        object().component<LocalCoinManager>()->inFlight().points + pointsOfNextCards(_cardsRemaining - _cardsCashed);
    result.points = score->scoreWithDouble() + (score->xpDoubled() ? 2 * toCome : toCome);
    result.cardsRemaining = _cardsRemaining > 0 ? _cardsRemaining : -1;
    result.quickDrawRewards = object().component<PowerupManager>()->quickDrawRewardCount();
    return result;
}

GameResult GameReport::loss(int pointsKept) const {
    GameResult result = whatEveryEndTells();
    result.points = pointsKept;
    result.lossReason = cardsLeft() > 0 ? 1 : 0;
    return result;
}

int GameReport::pointsOfLoss() const {
    const auto score = object().component<ScoreManager>();
    return score->xpDoubled() ? 2 * score->scoreOfLoss() : score->scoreOfLoss();
}

int GameReport::cardsLeft() const {
    const auto &pile = object().component<PlayState>()->drawPile();
    return pile->pileSize() + pile->cardsInFlight();
}

// The last value repeats.
int GameReport::pointsOfNextCards(int count) const {
    const std::vector<int> values = Helpers::settingListInt(SettingId::PointsOfRemainingCards);
    int points = 0;
    for (int card = _cardsCashed; card < _cardsCashed + count && !values.empty(); ++card)
        points += values[std::min(std::size_t(card), values.size() - 1)];
    return points;
}

// --- Keeping it ---

void GameReport::beginKeeping(bool won) {
    _won = won;
    _cardsRemaining = cardsLeft();
    _mayChange = true;
    keepUpToDate();
}

// Until the report is sent, more coins land, prizes are won and videos are watched.
void GameReport::keepUpToDate() {
    if (!_mayChange)
        return;
    keep(_won ? win() : loss(pointsOfLoss()));
    after(0.5f, this, [this] { keepUpToDate(); });
}

void GameReport::keep(const GameResult &result) {
    ServerData form = _won ? Server::GameAfterWin::Form(result) : Server::GameAfterLoss::Form(result);
    if (form == _kept)
        return;
    _kept = std::move(form);
    KeptReport::keep(_won ? "GameAfterWin" : "GameAfterLoss", _kept);
}

void GameReport::keepForGood(const GameResult &result) {
    keep(result);
    _mayChange = false;
}

// --- Sending it ---

// The player may buy something before the game is reported, and again once it is paid.
ServerRequest::Callback GameReport::untilPaid(ServerRequest::Callback callback) const {
    const auto coins = object().component<LocalCoinManager>();
    coins->removeListener();
    return [coins, game = _game, callback = std::move(callback)](const ServerRequest::Ref &answer) {
        KeptReport::forget(game);
        if (coins)
            coins->addListener();
        if (callback)
            callback(answer);
    };
}

void GameReport::sendWin(ServerRequest::Callback callback) {
    const GameResult result = win();
    keepForGood(result);
    Game::Me()->forgetTierInfo();
    Server::GameAfterWin(result, untilPaid(std::move(callback)));
}

void GameReport::sendLoss(int pointsKept, ServerRequest::Callback callback) {
    const GameResult result = loss(pointsKept);
    keepForGood(result);
    Game::Me()->forgetTierInfo();
    Server::GameAfterLoss(result, untilPaid(std::move(callback)));
}

void GameReport::sendQuit() {
    const GameResult result = whatEveryEndTells();
    Server::GameQuit(result.streakOne, result.stampedeMode, result.gemsSpent, result.pocketCardsUsed,
                     result.wildCardsUsed, result.undosUsed, result.otherPowerupsUsed, result.quickDrawsUsed,
                     result.started, nullptr);
}
