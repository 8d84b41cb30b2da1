#include "ui/rewards/MLDisplay.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(MLDisplay, Component) {}
