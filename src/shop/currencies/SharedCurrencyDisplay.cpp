#include "shop/currencies/SharedCurrencyDisplay.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedCurrencyDisplay, Component) {}
