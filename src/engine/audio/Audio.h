#pragma once

namespace engine {

// The sound device and what plays on it. For the frame loop; the game uses AudioSource and Mixer.
class Audio {
public:
    // Takes back the sources that have ended and moves the mix on.
    static void step();
};

} // namespace engine
