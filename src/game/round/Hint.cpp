/*
 * Counts the time since the last move and shakes something playable when it runs out. The
 * constructor subscribes to each kind of move, and every such event sets the timer back to zero.
 * onFrame, driven by the round's state, adds the frame time and calls show when the limit is
 * reached.
 */
#include "game/round/Hint.h"

#include "core/config/Settings.h"
#include "data/player/Progress.h"
#include "engine/base/Time.h"
#include "game/cards/DrawPile.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/table/PlayArea.h"

using namespace engine;

bool Hint::IsWanted() {
    const int winsWithHints = Helpers::settingInt("hint_win_max");
    // A setting of -1 gives hints to everybody. With 5, players with 0 to 4 wins get them and the
    // fifth win ends them.
    return winsWithHints == -1 || winsWithHints > Helpers::GamesWon();
}

Hint::Hint(PlayState &game) : _game(&game), _hintTime(Helpers::settingFloat("hint_time")) {
    const auto powerups = game.object().component<PowerupManager>();
    restartOn(game.drawPile()->onDrawCard);
    restartOn(game.playArea()->onCardPlayed);
    restartOn(powerups->onPocketUsed);
    restartOn(powerups->onWildUsed);
    restartOn(powerups->onUndoUsed);
    restartOn(powerups->onRevealUsed);
    restartOn(powerups->onDoubleXpUsed);
}

template <class... Arguments> void Hint::restartOn(Event<Arguments...> &move) {
    // The callback holds this, so a Hint must stay where it was built; StateRound therefore
    // constructs it in place.
    _moves.push_back(move.add(nobody, [this](const Arguments &...) { _hintTimer = 0; }));
}

void Hint::onFrame() {
    _hintTimer += Time::frame();
    if (_hintTimer < _hintTime)
        return;
    // Starting over makes the hint repeat: with a limit of 5 seconds an idle player sees a shake
    // after about 5, 10 and 15.
    _hintTimer = 0;
    show();
}

void Hint::show() const {
    const auto powerups = _game->object().component<PowerupManager>();
    if (const auto card = _game->playPile()->checkPlayable())
        card->playShakeAnimation();
    else if (const int pocket = powerups->checkPlayablePocket(); pocket != -1)
        powerups->shakePocket(pocket);
    else if (_game->drawPile()->pileSize() > 0)
        _game->drawPile()->playShakeAnimation();
}
