#include "ui/binding/TieInDispatcher.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(TieInDispatcher, Component) {}
