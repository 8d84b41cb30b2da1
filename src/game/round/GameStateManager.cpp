#include "game/round/GameStateManager.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(GameStateManager, MonoStateMachine) {}

void GameStateManager::started() {}
