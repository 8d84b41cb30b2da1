/*
 * Counts played pocket cards and starts the reward when the count reaches the target. init reads
 * the settings and must run before cards are played, as it fetches the panel and subscribes to the
 * event that drives the counting.
 */
#include "game/pocket/PocketBoostManager.h"

#include "core/config/SettingId.h"
#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "engine/object/Register.h"
#include "game/pocket/Pockets.h"
#include "game/powerups/PowerupManager.h"
#include "game/powerups/SharedPowerupUI.h"
#include "game/round/PlayState.h"
#include "game/table/PlayArea.h"
#include "server/commands/catalogue/GameCommands.h"

REGISTER(PocketBoostManager, engine::Component) {}

void PocketBoostManager::init() {
    _active = Helpers::settingBool(SettingId::PocketBoost, false);
    _stackable = Helpers::settingBool(SettingId::PocketBoostRepeats, false);
    _boostTarget = Helpers::settingInt(SettingId::CardsOfPocketBoost);
    if (_active) {
        _powerupUI = Pockets::panel();
        _powerupUI->createPocketToggles(_boostTarget);
    }
    // Subscribed even when the boost is off, because pocketUsed also logs each card for the
    // statistics.
    listen(Game::Context<PowerupManager>()->onPocketUsed, [this](int rank) { pocketUsed(rank); });
}

void PocketBoostManager::pocketUsed(int pocketNum) {
    Server::StatsLog("pocket_cards_used", 1, nullptr);
    if (!_active)
        return;
    _powerupUI->setPocketUsedToggles(++_pocketCount);
    if (_pocketCount >= _boostTarget)
        usePocketReward(pocketNum);
}

void PocketBoostManager::usePocketReward(int pocketNum) {
    Game::Context<PlayState>()->playArea()->startPocketReward(pocketNum);
    // With a target of 5, a repeating boost fires on every fifth card; otherwise the first reward
    // switches the counting off for good.
    if (_stackable)
        _pocketCount = 0;
    else
        _active = false;
}
