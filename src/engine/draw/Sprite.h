#pragma once

#include "engine/draw/Texture.h"
#include "engine/object/Transform.h"

#include <string>

namespace engine {

// A picture to draw: a texture or a part of one.
class Sprite : public Object {
    REGISTERED;

public:
    // The whole texture, at one unit a pixel.
    static Ref<Sprite> make(const Ref<Texture> &texture, std::string name = {}, glm::vec2 pivot = {0.5f, 0.5f});

    void destroy();

    std::string name;
    Ref<Texture> texture;
    Rect window{0, 0, 1, 1}; // the part of the texture, from 0 to 1, with y down as in the picture's file
    glm::vec2 size{0};       // natural size in reference units
    glm::vec2 pivot{0.5f};   // from the lower left corner
    glm::vec4 border{0};     // left, bottom, right, top: what a nine-slice doesn't stretch, in reference units
};

} // namespace engine
