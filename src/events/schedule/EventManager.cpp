/*
 * Registers the marker component, with no fields, methods or states.
 */
#include "events/schedule/EventManager.h"

#include "engine/object/Register.h"

REGISTER(EventManager, engine::Component) {}
