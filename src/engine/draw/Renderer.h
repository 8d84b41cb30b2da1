#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// Draws all canvases: walks their elements in drawing order, puts them into as few draw calls as their textures and
// masks allow, and hands them to the graphics card.
class Renderer {
public:
    // The step of a frame, for the loop alone. Without a graphics context it does everything but the drawing.
    static void draw();

    // What is on the screen.
    static Pixels readScreen();
    static int drawCalls(); // of the last frame
};

} // namespace engine
