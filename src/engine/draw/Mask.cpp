#include "engine/draw/Mask.h"

#include "engine/object/Register.h"

namespace engine {

REGISTER(Mask, Component) {
    field("sprite", &Mask::_sprite);
}

bool Mask::contains(glm::vec2 point) const {
    return object().transform().containsScreenPoint(point);
}

} // namespace engine
