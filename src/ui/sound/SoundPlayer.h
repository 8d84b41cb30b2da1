#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/object/Waiting.h"

#include <string>
#include <string_view>
#include <vector>

// Plays the game's sound effects. A callback runs once the sound is over, also when nothing was heard.
// Stand-in: nothing is heard, and callbacks come in the next frame.
class SoundPlayer {
public:
    using Callback = std::function<void()>;

    static void PlaySound(std::string_view /*path*/, float /*volume*/ = 1, float /*pitch*/ = 1,
                          bool /*forcePlay*/ = false, Callback callback = {}) {
        finish(std::move(callback));
    }
    static void PlayRandomSound(const std::vector<std::string> & /*paths*/, float /*volume*/ = 1, float /*pitch*/ = 1,
                                bool /*forcePlay*/ = false, Callback callback = {}) {
        finish(std::move(callback));
    }
    static void PlaySoundClip(const engine::Ref<engine::AudioClip> & /*clip*/, float /*volume*/ = 1,
                              float /*pitch*/ = 1, bool /*forcePlay*/ = false, Callback callback = {}) {
        finish(std::move(callback));
    }

private:
    static void finish(Callback callback) {
        if (callback)
            engine::nextFrame(std::move(callback));
    }
};
