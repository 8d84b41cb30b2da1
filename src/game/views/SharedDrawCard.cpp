#include "game/views/SharedDrawCard.h"

#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedDrawCard, Component) {}

Ref<SharedDrawCard> SharedDrawCard::Make(int, const Object &, const Object &, CardAnimation, Landed,
                                         std::optional<Suit>) {
    return {};
}
