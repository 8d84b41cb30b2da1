#pragma once

#include "engine/audio/AudioClip.h"

#include <string_view>

// Plays the game's sound effects. There is none so far, and then nothing is heard.
class SoundPlayer {
public:
    static void PlaySound(std::string_view /*path*/, float /*volume*/ = 1, float /*pitch*/ = 1,
                          bool /*forcePlay*/ = false) {}
    static void PlaySoundClip(const engine::Ref<engine::AudioClip> & /*clip*/, float /*volume*/ = 1,
                              float /*pitch*/ = 1, bool /*forcePlay*/ = false) {}
};
