/*
 * Registers `TieInDispatcher` as a component, with no fields or methods.
 */
#include "ui/TieInDispatcher.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(TieInDispatcher, Component) {}
