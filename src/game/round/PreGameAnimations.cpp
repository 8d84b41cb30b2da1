/*
 * Queues two entrances, the power-up panel's and then the deck's, each of which calls `doNext`
 * once its animation reports back.
 */
#include "game/round/PreGameAnimations.h"

#include "core/contexts/Game.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/SharedObjectManager.h"
#include "game/views/SharedDeckArea.h"

void PreGameAnimations::init() {
    _sharedObjectManager = Game::Context<SharedObjectManager>();
    _animations.emplace([this] { animateUI(); });
    _animations.emplace([this] { animateDeck(); });
}

void PreGameAnimations::animateUI() {
    // The manager holds this queue, so `keeper` is checked before `this` is used: both may have
    // gone during the animation.
    _sharedObjectManager->sharedPowerupUI()->animateIn([this, keeper = _sharedObjectManager] {
        if (keeper)
            doNext();
    });
}

void PreGameAnimations::animateDeck() {
    _sharedObjectManager->sharedDeckArea()->animateIn([this, keeper = _sharedObjectManager] {
        if (keeper)
            doNext();
    });
}
