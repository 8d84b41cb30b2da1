/*
 * Common ground of the power-up tests: it starts a game for a prepared player and gives short ways
 * to stock, manager, panel and pile. `prepare` stops in the lobby, `begin()` goes from there into
 * the game, and `begin(level)` does both. `top` goes through the current game, so it needs one
 * that has begun.
 */
#pragma once

#include "game/cards/PlayPile.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/SharedObjectManager.h"
#include "tests/support/StagedGameTest.h"

// A game whose player owns only pocket cards, 20 gems and 200 coins.
class PowerupsTest : public StagedGameTest {
protected:
    static constexpr int threeRounds = 902, keyAndLock = 903, forcePlay = 911, deadEnd = 917, fullBar = 940;

    // In the lobby, where tables can still be changed; `begin` goes on from there.
    void prepare(int level, const std::string &player = "outOfPowerups") {
        perform("options --template contexts/contextMain --player " + player + " --level " + std::to_string(level));
        stage.run();
    }
    void begin() { perform("tap buttonPlay; play 0"); }
    void begin(int level) {
        prepare(level);
        begin();
    }
    // Sets the stock to `amount` instead of adding to it, so 0 empties a pocket.
    void own(int powerup, int amount) {
        perform("own power_ups " + std::to_string(powerup) + " " + std::to_string(amount));
    }
    // Asks the server, where `PowerupCatalogue::owned` gives the stock as the game knows it.
    int onServer(int powerup) { return held("power_ups", std::to_string(powerup)); }

    static engine::Ref<PowerupManager> manager() { return Game::Context<PowerupManager>(); }
    static engine::Ref<SharedPowerupUI> panel() { return Game::Context<SharedObjectManager>()->sharedPowerupUI(); }
    static int top() { return game()->playPile()->topRank(); }
};
