#pragma once

#include "engine/draw/Texture.h"

namespace engine {

// Draws all canvases: lists their elements in drawing order, puts them into as few draw calls as their textures and
// masks allow, and hands them to the graphics card.
class Renderer {
public:
    // The step of a frame, for the loop alone. Without a window it only makes the list: a headless game draws when
    // somebody asks for a picture.
    static void draw();
    // Nobody looks at the next frame: without a window not even its list is made.
    static void passOver();
    // The window needs its content again although nothing has changed.
    static void drawAgain();

    // What is on the screen. Empty when this device can't draw.
    static Pixels readScreen();
    static int drawCalls(); // of the last frame
    // What the pictures on the screen take on the graphics card, with their smaller versions.
    static std::size_t pictureBytes();
};

} // namespace engine
