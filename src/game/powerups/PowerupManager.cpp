#include "game/powerups/PowerupManager.h"

#include "engine/object/Register.h"

REGISTER(PowerupManager, engine::Component) {}

// Stand-in: nothing happens yet.
void PowerupManager::started() {}
void PowerupManager::update() {}
void PowerupManager::addListeners() {}
void PowerupManager::removeListeners() {}
void PowerupManager::setUnlimitedPowerups() {}
void PowerupManager::useWild() {}
void PowerupManager::usePocket(int) {}
void PowerupManager::useUndo() {}
void PowerupManager::useExtraCard() {}
void PowerupManager::playWild() {}
void PowerupManager::playPocket(int) {}
void PowerupManager::playExtraCards(int) {}
void PowerupManager::playGunShot(int) {}
void PowerupManager::playPhaseOneGunshotReward() {}
void PowerupManager::playDoubleXp() {}
int PowerupManager::checkPlayablePocket() {
    return -1;
}
PowerupManager::ML PowerupManager::getTotalPocketCost() const {
    return nullptr;
}
PowerupManager::ML PowerupManager::getPocketCost(int) const {
    return nullptr;
}
PowerupManager::ML PowerupManager::localCoinsML(const ML &ml) const {
    return ml;
}
bool PowerupManager::canPurchaseExtraCards() const {
    return true;
}
