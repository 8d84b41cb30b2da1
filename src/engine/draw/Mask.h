#pragma once

#include "engine/draw/Sprite.h"
#include "engine/object/Component.h"

namespace engine {

// Clips the drawing and the taps of everything below its object: to the object's rectangle, or to the parts of it
// where a picture is opaque. Masks nest.
class Mask : public Component {
    REGISTERED;

public:
    const Ref<Sprite> &sprite() const { return _sprite; }
    void setSprite(const Ref<Sprite> &sprite) { _sprite = sprite; } // none clips to the rectangle

    // Whether a point on the screen lies in the rectangle, however it is turned.
    bool contains(glm::vec2 point) const;

private:
    Ref<Sprite> _sprite;
};

} // namespace engine
