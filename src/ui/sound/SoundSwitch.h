#pragma once

#include "engine/audio/Mixer.h"
#include "engine/device/Preferences.h"

// One of the player's switches for what is heard. The device remembers it, and the mixer obeys it.
struct SoundSwitch {
    const char *preference; // 1 is muted
    const char *parameter;  // of the mixer

    bool isMuted() const { return engine::Preferences::integer(preference) == 1; }
    void setMuted(bool muted) const {
        if (muted == isMuted())
            return;
        engine::Preferences::set(preference, int(muted));
        setSilent(muted);
    }
    // For now only: the device doesn't remember it.
    void setSilent(bool silent) const { engine::Mixer::setParameter(parameter, silent ? 1 : 0); }
};
