#pragma once

#include "engine/draw/Colour.h"
#include "engine/object/Object.h"

#include <glm/vec2.hpp>

namespace engine {

// A way of drawing that elements share by name: grey-scale pictures, outlined and shadowed texts. It needs no shader of
// its own, so elements with different materials are still drawn together.
class Material : public Object {
    REGISTERED;

public:
    float grey = 0;         // 0 full colour, 1 grey-scale
    float weight = 0;       // texts: bolder or lighter strokes, in parts of the font size
    float outlineWidth = 0; // texts: in parts of the font size
    Colour outline = Colour::rgb(0x3B2416);
    glm::vec2 shadowOffset{0}; // texts: in parts of the font size, y up
    float shadowSoftness = 0;  // texts: in parts of the font size
    Colour shadow = Colour::rgb(0x3B2416, 0);
};

} // namespace engine
