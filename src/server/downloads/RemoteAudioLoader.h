#pragma once

#include "engine/audio/AudioClip.h"

#include <functional>
#include <string>

// Sounds from the web. Each address is downloaded once and stays in memory; the device may keep it too.
class RemoteAudioLoader {
public:
    using Callback = std::function<void(const engine::Ref<engine::AudioClip> &)>;

    // The path is a web address, the id of a setting that holds one, or a file of the game server. What isn't a sound
    // gives a clip without length. After a failed download nobody is called, and the next request tries again.
    static void LoadClip(Callback callback, const std::string &path, bool diskCache = false, int diskCacheTTL = 604800);
};
