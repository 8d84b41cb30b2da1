#pragma once

#include <string_view>

// Plays the game's sound effects. There is none so far, and then nothing is heard.
class SoundPlayer {
public:
    static void PlaySound(std::string_view /*sound*/, float /*volume*/ = 1, float /*pitch*/ = 1) {}
};
