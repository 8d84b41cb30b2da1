#pragma once

#include <glm/vec2.hpp>
#include <string>

namespace engine {

// The window that the game is shown in, and the graphics card behind it. A headless game has none; pictures of its
// screen are drawn without a window.
class Window {
public:
    // Throws when there is no display, or nothing that can draw on it.
    static void open(const std::string &title, glm::ivec2 size);
    // Tells the player why the game can't run: on the console, and in a box where there is a display.
    static void tellFailure(const std::string &title, const std::string &text);
    static bool isShown(); // open, and not in the background
    // Runs the frames until the player or the game ends it. Throws when there is nothing to draw on.
    static void run();

    // The game has asked the device for another pace.
    static void followPace();
    // The keyboard on a phone's screen. A real one always works.
    static void showKeyboard(bool shown);

    // Shows what was drawn. For the renderer alone, like the rest.
    static void present();
    // Makes sure that something can draw, with or without a window. Says false when this device can't.
    static bool makeContext();
    // Which life of the graphics context this is; 0 before the first. When a phone takes the context away, the next one
    // begins and everything that was on the card is sent anew.
    static int contextLife();
};

} // namespace engine
