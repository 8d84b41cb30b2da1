#pragma once

#include "ui/sound/PooledPlayer.h"

// Plays spoken lines as `SoundPlayer` plays effects, but with a switch of its own, in the player's language, and with
// all else turned down on request.
class VoicePlayer : public PooledPlayer {
    REGISTERED;

public:
    static engine::Ref<VoicePlayer> Singleton();
    static bool SingletonExists() { return Singleton().exists(); }

    // The player's switch, which the device remembers.
    static bool Mute();
    static void setMute(bool mute);

    static void PlayVoice(std::string_view path, float volume = 1, float pitch = 1, bool forcePlay = false,
                          Callback callback = {});
    static void PlayVoiceFromAssetBundle(std::string_view bundle, std::string_view path, float volume = 1,
                                         float pitch = 1, bool forcePlay = false, Callback callback = {});
    // From the bundle of the player's language: "guide" is "guide_de" in German.
    static void PlayLocalizedVoiceFromAssetBundle(std::string_view bundle, std::string_view path, float volume = 1,
                                                  float pitch = 1, bool forcePlay = false, bool fallbackEnglish = true,
                                                  Callback callback = {});

    // Turns effects and music down, and up again, over so many seconds.
    static void DuckAudio(float fadeOutTime);
    static void UnDuckAudio(float fadeInTime);
    static void DuckAudioForDuration(float time, float fadeTime);

    VoicePlayer() : PooledPlayer(engine::MixerGroup::Voices) {}

    void created() override;

private:
    bool isMuted() const override { return Mute(); }

    static Clip loadFromBundle(std::string_view bundle, std::string_view path);
    static void start(const Clip &clip, Request request);

    std::string soundFileLocation = "audio/";
};
