#pragma once

#include <memory>

namespace engine {

class AudioSource;
class Voice;
class Worker;

// The sound device and what plays on it. For the frame loop; the game uses AudioSource and Mixer.
class Audio {
public:
    // Takes back the sources that have ended and moves the mix on.
    static void step();

    // In the background nothing is heard: a phone call, or another program, has the player's ear. Sounds keep their
    // time.
    static void pause(bool paused);

    // For a program that nobody listens to: no device is ever opened. Sounds keep their time all the same.
    static void doWithoutDevice();

    // Opening the device and unpacking sounds happen here.
    static Worker &thread();

private:
    friend class AudioSource;

    // Looks after a source until it is silent.
    static void follow(AudioSource &source);
    // Whether sounds can be heard. The first to ask has the device opened.
    static bool isOpen();
    // Looks every few seconds whether the device is still there. What plays goes on unheard without one, and is heard
    // again on the next.
    static void keepOpen();
    // The game's time may run a little ahead of the device: the rest of the sound is still heard.
    static void letEnd(std::unique_ptr<Voice> voice);
};

} // namespace engine
