#include "game/views/SharedPlayPile.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedPlayPile, Component) {}

Ref<SharedPlayPile> SharedPlayPile::Make() {
    return {};
}
void SharedPlayPile::addListeners() {}
void SharedPlayPile::removeListeners() {}
void SharedPlayPile::updatePlayPile(const NumSuit &) {}
void SharedPlayPile::animateOut(std::function<void()>) {}
