/*
 * Registers the roll call dialog, adding nothing to MonoModal's registration.
 */
#include "events/rollcalls/RollCallModal.h"

#include "engine/object/Register.h"

REGISTER(RollCallModal, MonoModal) {}
