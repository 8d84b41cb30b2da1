#include "tools/stage/players/resident/Saddlebag.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
#include "data/tables/TypeRow.h"
#include "data/tables/TypeSelect.h"
#include "engine/object/Scene.h"
#include "engine/value/Random.h"
#include "game/autoplay/SensiblePlayer.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayPile.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "postgame/minigames/ModalPhaseOneReward.h"
#include "tests/support/Driver.h"
#include "tools/stage/players/resident/Resident.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>

using namespace engine;

namespace stage {

namespace {

constexpr int mistakeIn = 60;     // moves
constexpr int worthAPocket = 20;  // two cards
constexpr int cardsKept = 3;      // of each rank, for a bad day
constexpr int cardsWorthHelp = 8; // so few that help may win the game
constexpr int cardsWorthGems = 3;
constexpr int gemsKept = 20; // for other things than extra cards

int priceOfExtraCards() {
    const int bought = Game::Context<PowerupManager>()->extraCardsPurchasedThisLevel();
    return int(TypeSelect::Select("power_ups", PowerupId::ExtraCards)->getMML("in_game_cost", bought)->target());
}

int gems() {
    return (*Game::Me())["currencies"]->get({"1"})->getInt("amount");
}

} // namespace

bool Saddlebag::help() {
    _game = Game::Context<PlayState>();
    if (!_game || !_game->isRoundActive() || !_game->playArea()->takesTaps() || _game->playArea()->playCards().empty())
        return false;
    if (pickStreakReward() || takeBackAMistake() || useTheBar())
        return true;
    const auto move = SensiblePlayer::choose(*_game->playArea(), *_game->playPile(), *_game->drawPile());
    if (move.kind == SensiblePlayer::Move::Draw)
        return playPocketCard(_habit.savesPocketCards ? cardsKept : 0);
    return move.kind == SensiblePlayer::Move::GiveUp && (playPocketCard(0) || helpOutOfCards());
}

// A piece of the puzzle or coins.
bool Saddlebag::pickStreakReward() {
    return Scene::first<ModalPhaseOneReward>() && tap("deckCard");
}

// Nobody is always attentive: now and then a card that fits is overlooked, and the draw is undone.
bool Saddlebag::takeBackAMistake() {
    if (std::exchange(_hasMistaken, false) && PowerupCatalogue::owned(PowerupId::Undo) > 0 &&
        _game->moveHistory()->canUndo())
        return tap("buttonUndo");
    const auto move = SensiblePlayer::choose(*_game->playArea(), *_game->playPile(), *_game->drawPile());
    _hasMistaken = move.kind == SensiblePlayer::Move::Tap && _game->playArea()->pendingShots() == 0 &&
                   _game->drawPile()->pileSize() > 1 && _chance.whole(0, mistakeIn) == 0;
    return _hasMistaken && tap("buttonDraw");
}

bool Saddlebag::useTheBar() {
    return Game::Context<PowerupManager>()->isPowerupReady() && !Driver::tapPoint("noInventory") &&
           tap("buttonPowerup");
}

// One of which more than so many are owned. When he is stuck near the end, any that takes him on will do.
bool Saddlebag::playPocketCard(int kept) {
    const bool mayWinByIt = kept == 0 && _game->getRemainingCardCount() <= cardsWorthGems;
    int best = 0, most = mayWinByIt ? 0 : (kept > 0 ? 2 * worthAPocket : worthAPocket) - 1;
    for (int rank = PowerupId::FirstPocketCard; rank <= PowerupId::LastPocketCard; ++rank)
        if (PowerupCatalogue::owned(rank) > kept && isPocketAccepted(rank))
            if (const int worth = worthOfBridge(rank, kept); worth > most)
                best = rank, most = worth;
    return best != 0 && tap(("pocket" + std::to_string(best)).c_str());
}

bool Saddlebag::isPocketAccepted(int rank) const {
    return _game->playPile()->accepts({rank, Suit::Pocket}, true);
}

// Where a pocket card goes only on its neighbours, several in a row lead further.
int Saddlebag::worthOfBridge(int rank, int kept) const {
    int worth = SensiblePlayer::worthOfTop(*_game->playArea(), rank);
    const int step = rank - _game->playPile()->topRank();
    for (int next = rank + step;
         kept == 0 && std::abs(step) == 1 && next >= PowerupId::FirstPocketCard && next <= PowerupId::LastPocketCard &&
         PowerupCatalogue::owned(next) > 0 && !isPocketAccepted(next);
         next += step)
        worth = std::max(worth, SensiblePlayer::worthOfTop(*_game->playArea(), next) - std::abs(next - rank));
    return worth;
}

bool Saddlebag::helpOutOfCards() {
    const int left = _game->getRemainingCardCount();
    if (left > cardsWorthHelp)
        return false;
    if (PowerupCatalogue::owned(PowerupId::WildCard) > 0 && _game->playPile()->topRank() != Rank::Wild &&
        tap("buttonWild")) // which a new player doesn't have yet
        return true;
    const bool mayBuy = _habit.shops && left <= cardsWorthGems && gems() >= gemsKept + priceOfExtraCards();
    // The button comes a moment after the last card has gone.
    return (PowerupCatalogue::owned(PowerupId::ExtraCards) > 0 || mayBuy) && _driver.until("buttonBuyCards", 2) &&
           tap("buttonBuyCards");
}

bool Saddlebag::tap(const char *path) {
    if (!Driver::tapPoint(path) || !_driver.tap(path))
        return false;
    _driver.step(0.5);
    return true;
}

} // namespace stage
