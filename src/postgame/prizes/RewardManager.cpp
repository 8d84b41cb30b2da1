#include "postgame/prizes/RewardManager.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(RewardManager, Component) {}
