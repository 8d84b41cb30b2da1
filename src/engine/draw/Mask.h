#pragma once

#include "engine/draw/Sprite.h"
#include "engine/object/Component.h"

#include <memory>

namespace engine {

// Clips the drawing and the taps of everything below its object: to the object's rectangle, or to the parts of it
// where a picture is opaque. Masks nest.
class Mask : public Component {
    REGISTERED;

public:
    const Ref<Sprite> &sprite() const { return _sprite; }
    void setSprite(const Ref<Sprite> &sprite) { setSprite(sprite, nullptr); } // none clips to the rectangle
    // For a picture that was made for the mask: what is handed over with it lasts as long as a mask clips like this
    // one.
    void setSprite(const Ref<Sprite> &sprite, std::shared_ptr<const void> owner);
    void clipLike(const Mask &other) { setSprite(other._sprite, other._owner); }

    // Whether a point on the screen lies in the rectangle, however it is turned.
    bool contains(glm::vec2 point) const;

private:
    Ref<Sprite> _sprite;
    std::shared_ptr<const void> _owner;
};

} // namespace engine
