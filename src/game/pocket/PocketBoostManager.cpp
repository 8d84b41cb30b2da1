#include "game/pocket/PocketBoostManager.h"

#include "engine/object/Register.h"

REGISTER(PocketBoostManager, engine::Component) {}
