#pragma once

#include <string_view>

namespace engine {

// What a sound belongs to. The player and the game turn whole groups up and down. Ambience is muted with the
// music, but doesn't fade with it.
enum class MixerGroup { Effects, PriorityEffects, Music, Voices, Ambience };

// The mix of all groups. Its snapshots are named mixes, each reached over a time from whatever is heard at present:
// "Base", "TransitionMusicOn", "TransitionMusicOff" and "VoicesCalled".
class Mixer {
public:
    // "SFXVolume", "MusicVolume" and "VoicesVolume" mute their groups with 1, and 0 lets them sound; "MusicPitch" is
    // the factor of the music's speed.
    static void setParameter(std::string_view name, float value);
    static float parameter(std::string_view name);

    static void toSnapshot(std::string_view name, float seconds);

    static float volume(MixerGroup group);
    static float pitch(MixerGroup group);

    // For Audio alone.
    static void step(float seconds);
    static void setPaused(bool paused);
};

} // namespace engine
