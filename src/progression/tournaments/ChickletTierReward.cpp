/*
 * Registers the cell's class without fields or methods of its own.
 */
#include "progression/tournaments/ChickletTierReward.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(ChickletTierReward, MonoChicklet) {}
