/*
 * Answers the cards' questions about the round by passing them to manager components on its own
 * object, or to the player's rows. The managers hold the state and are looked up at each call, so
 * they must be there by the time a method needs them. Beyond passing on, `collectGift` also scores
 * points, `after` guards delayed calls, and `makeShow` builds what puts a card on the screen.
 */
#include "game/table/screen/GameOnScreen.h"

#include "contract/Currency.h"
#include "contract/PowerupId.h"
#include "core/contexts/Game.h"
#include "data/markup/Amounts.h"
#include "data/markup/Expressions.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRow.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"
#include "engine/object/Waiting.h"
#include "game/levels/RandomizedDeckManager.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/ScoreManager.h"
#include "game/table/screen/CardOnScreen.h"
#include "game/views/SharedDeckArea.h"
#include "postgame/report/ChestManager.h"
#include "postgame/report/RewardManager.h"
#include "shop/currencies/LocalCoinManager.h"

REGISTER(GameOnScreen, engine::Component) {}

CardGame &CardGame::InPlayContext() {
    // Looking first keeps it to one game per context. The context owns it, so the reference must
    // not be kept longer than the context lives.
    const engine::Ref<GameOnScreen> game = Game::Context<GameOnScreen>();
    return game ? *game : *Game::Context()->add<GameOnScreen>();
}

// The result is dereferenced untested, so the manager is a precondition. It is not const even from
// a const method.
template <class Manager> Manager &GameOnScreen::the() const {
    return *object().component<Manager>();
}

PlayArea &GameOnScreen::playArea() {
    return *the<PlayState>().playArea();
}

PlayPile &GameOnScreen::playPile() {
    return *the<PlayState>().playPile();
}

DrawPile &GameOnScreen::drawPile() {
    return *the<PlayState>().drawPile();
}

MoveHistory &GameOnScreen::moveHistory() {
    return *the<PlayState>().moveHistory();
}

RandomizedDeckManager &GameOnScreen::deck() {
    return the<RandomizedDeckManager>();
}

CardGame::Signals GameOnScreen::signals() {
    PowerupManager &powerups = the<PowerupManager>();
    // The deck's view must exist by now. The initializers have to follow the order in which
    // `Signals` declares its members.
    return {.onFlipEvent = the<SharedObjectManager>().sharedDeckArea()->onFlipEvent,
            .onWildUsed = powerups.onWildUsed,
            .onPocketUsed = powerups.onPocketUsed,
            .onUndoUsed = powerups.onUndoUsed,
            .onRevealUsed = powerups.onRevealUsed,
            .onGunShotUsed = powerups.onGunShotUsed,
            .onExtraCardsUsed = powerups.onExtraCardsUsed,
            .onPostGameBegin = the<PlayState>().onPostGameBegin};
}

// --- The level ---

RuleSet GameOnScreen::ruleSet() const {
    return the<PlayState>().ruleSet();
}

int GameOnScreen::highestZindex() const {
    return the<PlayState>().highestZindex();
}

int GameOnScreen::remainingCardCount() const {
    return the<PlayState>().getRemainingCardCount();
}

bool GameOnScreen::endsWithFireModeCard() const {
    return the<PlayState>().showStampedeCard();
}

void GameOnScreen::countDraw() {
    ++the<PlayState>().drawCount;
}

// --- The player ---

int GameOnScreen::pointsOfLastPlay() const {
    return the<ScoreManager>().pointsOfLastPlay();
}

int GameOnScreen::playablePocket() const {
    return the<PowerupManager>().checkPlayablePocket();
}

bool GameOnScreen::ownsWildCard() const {
    // `getOrCreate` spares a null test for a player who has no such row yet; only an amount above
    // zero counts as owning.
    return Game::Me()->getRowSet("power_ups")->getOrCreate({PowerupId::WildCard})->getInt("amount") > 0;
}

// --- What is won on the table ---

CardGame::Reward GameOnScreen::fireModeGifts() const {
    return the<RewardManager>().stampedeModeGiftsML();
}

void GameOnScreen::collectCoins(int coins) {
    the<LocalCoinManager>().foundCoins(coins);
}

void GameOnScreen::collectChest() {
    the<ChestManager>().giveChest();
}

// The whole gift goes to the reward manager, and its tournament points are scored as well, token
// by token. A gift of 50 points and 20 of another currency adds 50 to the score.
void GameOnScreen::collectGift(const Reward &gift) {
    the<RewardManager>().addToStampedeML(gift);
    // The report has them in the score.
    for (const auto &token : Helpers::TokensOf(gift))
        if (Helpers::IsCurrency(*token, Currency::TournamentPoints))
            the<ScoreManager>().givePoints(int(token->target()));
}

void GameOnScreen::collectPowerupReward(const Reward &reward) {
    the<RewardManager>().addToPowerupRewardML(reward);
}

void GameOnScreen::startDoubleXp() {
    the<ScoreManager>().startDoubleXp();
}

// --- Time and looks ---

void GameOnScreen::after(float seconds, engine::Owner owner, Callback callback) {
    // The timer hangs on this component, and the owner is tested when the time is up, so the
    // callback is dropped if either has gone.
    engine::after(seconds, this, [owner, callback = std::move(callback)] {
        if (owner.exists())
            callback();
    });
}

std::unique_ptr<CardShow> GameOnScreen::makeShow(PlayCard &card) {
    // The show keeps references to the card, the play area and the views, so all three must
    // outlive it. Its constructor makes the card's view at once.
    return std::make_unique<CardOnScreen>(card, playArea(), the<SharedObjectManager>());
}
