/*
 * Holds a mask's picture together with its shared owner, and tests points against the object's
 * rectangle alone, whatever the picture.
 */
#include "engine/draw/Mask.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(Mask, Component) {
    field("sprite", &Mask::_sprite);
}

void Mask::setSprite(const Ref<Sprite> &sprite, std::shared_ptr<const void> owner) {
    _sprite = sprite;
    _owner = std::move(owner);
}

bool Mask::contains(glm::vec2 point) const {
    return object().transform().containsScreenPoint(point);
}

} // namespace engine
