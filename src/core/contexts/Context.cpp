/*
 * Registers the marker component, which has no fields of its own.
 */
#include "core/contexts/Context.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(Context, Component) {}
