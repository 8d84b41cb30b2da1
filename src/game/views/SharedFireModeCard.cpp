#include "game/views/SharedFireModeCard.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedFireModeCard, Component) {}
