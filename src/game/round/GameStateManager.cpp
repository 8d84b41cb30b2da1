/*
 * Puts a game's listeners on and takes them off through two states. PlayState calls toGame once
 * its piles and play area exist, and entering StateGame then subscribes the shared objects, the
 * managers and the table's parts in turn. toIdle leaves StateGame, whose exit unsubscribes them
 * all. StateIdle has no work of its own, so the whole effect of toIdle lies in that exit.
 */
#include "game/round/GameStateManager.h"

#include "engine/object/Register.h"
#include "game/cards/PlayPile.h"
#include "game/powerups/PowerupManager.h"
#include "game/round/PlayState.h"
#include "game/round/SharedObjectManager.h"
#include "game/scoring/ScoreManager.h"
#include "game/scoring/StreakManager.h"
#include "game/table/MoveHistory.h"
#include "game/table/PlayArea.h"

using namespace engine;

struct GameStateManager::StateIdle : ParentState<GameStateManager> {};

struct GameStateManager::StateGame : ParentState<GameStateManager> {
    // Streak, score and power-ups see a played card before the history records it.
    void enter(const ValueMap &) override {
        _m->_sharedObjectManager->addPreGameListeners();
        GetComponent<StreakManager>()->addListeners();
        GetComponent<ScoreManager>()->addListeners();
        GetComponent<PowerupManager>()->addListeners();
        // These three come from PlayState and are null until setUpGame has made them, so toGame
        // must not be called earlier.
        _m->_playState->playArea()->addListeners();
        _m->_playState->playPile()->addListeners();
        _m->_playState->moveHistory()->addListeners();
    }

    void exit() override {
        // A scene that goes in mid-game takes all listeners with it.
        if (!_m || !_m->_playState)
            return;
        _m->_sharedObjectManager->removePostGameListeners();
        GetComponent<PowerupManager>()->removeListeners();
        GetComponent<StreakManager>()->removeListeners();
        GetComponent<ScoreManager>()->removeListeners();
        _m->_playState->playArea()->removeListeners();
        _m->_playState->moveHistory()->removeListeners();
        _m->_playState->playPile()->removeListeners();
    }
};

REGISTER(GameStateManager, MonoStateMachine) {
    state<StateIdle>("StateIdle");
    state<StateGame>("StateGame");
}

void GameStateManager::started() {
    // Both states' work goes through these references, so they are looked up before the first
    // state is entered.
    _playState = object().component<PlayState>();
    _sharedObjectManager = object().component<SharedObjectManager>();
    toIdle();
}

void GameStateManager::toGame() {
    toState<StateGame>();
}

void GameStateManager::toIdle() {
    toState<StateIdle>();
}
