#include "game/views/SharedPlayArea.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedPlayArea, Component) {}

Ref<SharedPlayArea> SharedPlayArea::Make() {
    return {};
}
