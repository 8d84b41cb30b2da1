// What tutorials ask a game, and tell it, by name.
#include "core/contexts/Game.h"
#include "engine/object/Scene.h"
#include "game/cards/PlayCard.h"
#include "game/cards/PlayPile.h"
#include "game/cards/RuleSet.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"
#include "postgame/minigames/SharedPostGameQuickDraw.h"
#include "tutorial/playback/Tutorial.h"
#include "ui/input/ModalBlocker.h"
#include "ui/input/TapPause.h"

using namespace engine;

// Answers 0 while there is no game or no move history yet, so a tutorial may ask this before a
// game is set up.
int PlayState::hasBegun() {
    const auto game = Game::Context<PlayState>();
    return game && game->_moveHistory && game->_moveHistory->hasMoves();
}

int PlayState::hasCard(const std::string &name) {
    const auto game = Game::Context<PlayState>();
    // Several cards may bear the same name; one of them is enough.
    return game && game->_playArea &&
           std::ranges::any_of(game->_playArea->playCards(), [&](const auto &card) { return card->name() == name; });
}

int PlayState::canPlay(const std::string &name) {
    const auto game = Game::Context<PlayState>();
    // Looks at the pile, so it runs only after the checks for a game and an active round below. Of
    // several cards with the name, one that fits the pile's top rank is enough.
    const auto isIt = [&](const auto &card) {
        return card->name() == name && card->checkPlayable(game->_playPile->topRank());
    };
    return game && game->isRoundActive() && std::ranges::any_of(game->_playArea->playCards(), isIt);
}

bool PlayState::isFreeForLesson() const {
    return isRoundActive() && !ModalBlocker::IsAnyShadeUp();
}

bool PlayState::isThisRoundActive(int round) const {
    // Tutorials count rounds from 1, `_currentRound` from 0: round 1 is meant while
    // `_currentRound` is 0.
    return isRoundActive() && round == _currentRound + 1;
}

bool PlayState::isNotPlayable() const {
    // Also false between rounds, so it is not simply the opposite of having a playable card.
    return isRoundActive() && !_playPile->checkPlayable();
}

PlayState::Object PlayState::playableCard() const {
    const auto card = isRoundActive() ? _playPile->checkPlayable() : nullptr;
    return card ? card->cardSceneObject() : nullptr;
}

void PlayState::removeRuleset() {
    _ruleSet = RuleSet::Default;
}

void PlayState::wildExplained() {
    // The shared power-up panel must exist by now, as it is used without a check.
    TapPause::On(*_sharedObjectManager->sharedPowerupUI()->wildAndUndo(), TapPause::costly);
}

// No longer than the tutorial that asks for it runs.
void PlayState::preventPostGameOn() {
    // Set even without an acting tutorial; then nothing here lifts it again.
    _preventPostGame = true;
    if (const Ref<Tutorial> tutorial = Tutorial::Acting())
        listen(tutorial->onEnded, [this](bool) { preventPostGameOff(); });
}

bool PlayState::isQuickDrawShotReady() {
    // The search is repeated until it finds the view, which is then kept for later calls.
    if (!quickDraw)
        quickDraw = Scene::first<SharedPostGameQuickDraw>();
    return quickDraw && quickDraw->tutorialShotReady;
}

void PlayState::quickDrawTutorialOver() {
    // Looks for itself, so that it does not depend on an earlier `isQuickDrawShotReady`.
    if (!quickDraw)
        quickDraw = Scene::first<SharedPostGameQuickDraw>();
    if (quickDraw)
        quickDraw->tutorialOver();
}
