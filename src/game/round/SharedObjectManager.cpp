#include "game/round/SharedObjectManager.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedObjectManager, Component) {}
