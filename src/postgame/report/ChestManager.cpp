#include "postgame/report/ChestManager.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChestManager, Component) {}

void ChestManager::giveChest() {
    ++_chest;
    onChestFound.raise();
}
