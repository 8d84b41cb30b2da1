#pragma once

#include "engine/audio/AudioClip.h"

#include <string>

// The game's sound effects. Silent as long as the scene has no player for them.
class SoundPlayer {
public:
    static void PlaySound(const std::string &, float /*volume*/, float /*pitch*/, bool /*forcePlay*/) {}
    static void PlaySoundClip(const engine::Ref<engine::AudioClip> &, float /*volume*/, float /*pitch*/,
                              bool /*forcePlay*/) {}
};
