#include "tools/stage/players/resident/Saddlebag.h"

#include "core/contexts/Game.h"
#include "data/markup/MarrowenMLNode.h"
#include "data/player/User.h"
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
        return playPocketCard(_savesPocketCards ? cardsKept : 0);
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

// One of which more than so many are owned.
bool Saddlebag::playPocketCard(int kept) {
    int best = 0, most = (kept > 0 ? 2 * worthAPocket : worthAPocket) - 1;
    for (int rank = PowerupId::FirstPocketCard; rank <= PowerupId::LastPocketCard; ++rank)
        if (PowerupCatalogue::owned(rank) > kept && rank != _game->playPile()->topRank())
            if (const int worth = SensiblePlayer::worthOfTop(*_game->playArea(), rank); worth > most)
                best = rank, most = worth;
    return best != 0 && tap(("pocket" + std::to_string(best)).c_str());
}

bool Saddlebag::helpOutOfCards() {
    const int left = _game->getRemainingCardCount();
    if (left > cardsWorthHelp)
        return false;
    if (PowerupCatalogue::owned(PowerupId::WildCard) > 0 && _game->playPile()->topRank() != Rank::Wild)
        return tap("buttonWild");
    const bool mayBuy = left <= cardsWorthGems && gems() > gemsKept;
    return (PowerupCatalogue::owned(PowerupId::ExtraCards) > 0 || mayBuy) && tap("buttonBuyCards");
}

bool Saddlebag::tap(const char *path) {
    if (!Driver::tapPoint(path) || !_driver.tap(path))
        return false;
    _driver.step(0.5);
    return true;
}

} // namespace stage
