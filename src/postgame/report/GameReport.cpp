#include "postgame/report/GameReport.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "game/cards/DrawPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/StreakManager.h"
#include "postgame/report/ChestManager.h"
#include "postgame/report/RewardManager.h"
#include "server/commands/catalogue/GameCommands.h"
#include "shop/currencies/LocalCoinManager.h"

namespace GameReport {

namespace {

GameResult whatEveryEndTells() {
    const auto game = Game::Context<PlayState>();
    const auto rewards = Game::Context<RewardManager>();
    const auto streaks = Game::Context<StreakManager>();
    const auto powerups = Game::Context<PowerupManager>();
    return {.chest = Game::Context<ChestManager>()->chest(),
            .coinsFound = Game::Context<LocalCoinManager>()->getFinalCoinCount(),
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
            .quickDrawsUsed = powerups->quickDrawsUsed()};
}

} // namespace

void sendWin(int cardsRemaining, ServerRequest::Callback callback) {
    GameResult result = whatEveryEndTells();
    result.points = Game::Context<ScoreManager>()->scoreWithDouble();
    result.cardsRemaining = cardsRemaining > 0 ? cardsRemaining : -1;
    result.quickDrawRewards = Game::Context<PowerupManager>()->quickDrawRewardCount();
    Game::Me()->forgetTierInfo();
    Server::GameAfterWin(result, std::move(callback));
}

void sendLoss(int pointsKept, ServerRequest::Callback callback) {
    GameResult result = whatEveryEndTells();
    result.points = pointsKept;
    result.lossReason = Game::Context<PlayState>()->drawPile()->pileSize() > 0 ? 1 : 0;
    Game::Me()->forgetTierInfo();
    Server::GameAfterLoss(result, std::move(callback));
}

void sendQuit() {
    const GameResult result = whatEveryEndTells();
    Server::GameQuit(result.streakOne, result.stampedeMode, result.gemsSpent, result.pocketCardsUsed,
                     result.wildCardsUsed, result.undosUsed, result.otherPowerupsUsed, result.quickDrawsUsed, nullptr);
}

} // namespace GameReport
