#include "ui/input/BlockerListeners.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(BlockerListeners, Component) {
    field("onAnimateOut", &BlockerListeners::onAnimateOut);
}
