#include "game/powerups/info/ChickletPowerUpInfo.h"

#include "engine/object/Register.h"

REGISTER(ChickletPowerUpInfo, MonoChicklet) {}
REGISTER(ChickletPowerupLowInventory, ChickletPowerUpInfo) {}
REGISTER(ChickletRevealCards, ChickletPowerUpInfo) {}
REGISTER(ChickletUndoCards, ChickletPowerUpInfo) {}
REGISTER(ChickletWildCards, ChickletPowerUpInfo) {}
REGISTER(ChickletX2Cards, ChickletPowerUpInfo) {}
