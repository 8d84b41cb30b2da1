#pragma once

namespace engine {

// The frame: the fixed order in which everything happens. Whoever runs the game calls it again and again.
class Loop {
public:
    // A frame of that many seconds: real time in a window, any step in a headless game.
    static void frame(double seconds);

    // The application as a whole, told to all components.
    static void focus(bool focused);
    static void pause(bool paused);
    static void quit();

    // Asked for by the game; whoever runs the loop ends it.
    static void askToQuit();
    static bool wantsToQuit();
};

} // namespace engine
