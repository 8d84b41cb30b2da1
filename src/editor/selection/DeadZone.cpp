/*
 * Registers the marker, which has no behaviour of its own.
 */
#include "editor/selection/DeadZone.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(DeadZone, Component) {}
