#include "game/powerups/PowerupChecker.h"

#include "core/config/Settings.h"
#include "core/contexts/Game.h"
#include "core/time/ServerTime.h"
#include "data/player/User.h"
#include "engine/object/Register.h"
#include "engine/object/Scene.h"
#include "game/powerups/PowerupCatalogue.h"
#include "game/powerups/info/ModalPowerUpLow.h"
#include "server/commands/catalogue/GameCommands.h"
#include "social/lobby/ModalLobby.h"

using namespace engine;

REGISTER(PowerupChecker, Component) {}

void PowerupChecker::started() {
    if (const auto lobby = Scene::first<ModalLobby>())
        lobby->hookBeforePlay.add(this, [this](const Hook::Ref &hook) { hookBeforePlay(hook); });
}

void PowerupChecker::hookBeforePlay(const Hook::Ref &hook) {
    const int sinceLastSeen = ServerTime::get() - Game::Me()->personal()->getInt("last_low_powerup_seen");
    if (sinceLastSeen < Helpers::settingInt("low_powerup_cooldown") || !PowerupCatalogue::runsLow())
        return hook->resume();
    _hook = hook;
    Server::GameLowPowerupPopup(nullptr);
    ModalPowerUpLow::Make([self = Ref(this)] {
        if (self)
            std::exchange(self->_hook, nullptr)->resume();
    });
}
