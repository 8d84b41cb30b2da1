#include "game/pocket/ChickletPocketUsedSlot.h"

#include "engine/object/Register.h"

REGISTER(ChickletPocketUsedSlot, MonoChicklet) {}
