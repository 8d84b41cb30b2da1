#pragma once

#include "ui/sound/PooledPlayer.h"

#include <glm/vec3.hpp>

// Plays the game's sound effects, which are named by their path below assets/sounds:
//
//     SoundPlayer::PlaySound("Core/cards/flip");
//
// A volume and a pitch of 1 leave a sound as it is; `forcePlay` plays it however many others are being heard. The
// callback always comes: when the sound is over or would have been, and in the next frame when there is no such sound.
// The player comes with the scene and outlives its loads. Without one, nothing is heard.
class SoundPlayer : public PooledPlayer {
    REGISTERED;

public:
    // Whether `audioFileLocation` goes before a path. Auto tries with it, then without.
    enum class IncludeAudioFileLocaiton { Yes, No, Auto };

    static engine::Ref<SoundPlayer> Singleton();
    static bool SingletonExists() { return Singleton().exists(); }

    // The player's switch, which the device remembers.
    static bool Mute();
    static void setMute(bool mute);

    static void PlaySound(std::string_view path, float volume = 1, float pitch = 1, bool forcePlay = false,
                          Callback callback = {},
                          IncludeAudioFileLocaiton includeAudioFileLocation = IncludeAudioFileLocaiton::Auto);
    static void PlayRandomSound(const std::vector<std::string> &paths, float volume = 1, float pitch = 1,
                                bool forcePlay = false, Callback callback = {});
    static void PlaySoundClip(const Clip &clip, float volume = 1, float pitch = 1, bool forcePlay = false,
                              Callback callback = {});
    // By its name in the table "sound_effects".
    static void PlaySoundFromKey(std::string_view key, float volume = 1, float pitch = 1, bool forcePlay = false,
                                 Callback callback = {});

    // In the mixer's `priorityGroup`.
    static void PlayPrioritySound(std::string_view path, float volume = 1, float pitch = 1, bool forcePlay = false,
                                  Callback callback = {});
    static void PlayPrioritySoundClip(const Clip &clip, float volume = 1, float pitch = 1, bool forcePlay = false,
                                      Callback callback = {}, bool looping = false);

    // The caller stops the source, which is null when nothing is heard.
    static Source PlayLoopingSound(std::string_view path, bool looping = true, float volume = 1, float pitch = 1,
                                   bool forcePlay = false, Callback callback = {});
    static Source PlayLoopingSoundClip(const Clip &clip, bool looping = true, float volume = 1, float pitch = 1,
                                       bool forcePlay = false, Callback callback = {});

    // From a bundle that is loaded.
    static void PlaySoundFromAssetBundle(std::string_view bundle, std::string_view path, float volume = 1,
                                         float pitch = 1, bool forcePlay = false, Callback callback = {});
    static void PlayRandomSoundFromAssetBundle(std::string_view bundle, const std::vector<std::string> &paths,
                                               float volume = 1, float pitch = 1, bool forcePlay = false,
                                               Callback callback = {});

    // The game has no sound in space: these throw std::logic_error where a sound would be heard.
    static void PlaySound3D(std::string_view path, glm::vec3 position, float volume = 1, float pitch = 1,
                            Callback callback = {});
    static void PlaySoundFromAssetBundle3D(std::string_view bundle, std::string_view path, glm::vec3 position,
                                           float volume = 1, float pitch = 1, Callback callback = {});

    // The bundle and the path in it that a cell of "sound_effects" names. No bundle for a sound of the game itself,
    // and no path either when the cell can't be read.
    struct Place {
        std::string bundle, path;
    };
    static Place placeOf(const std::string &cell);

    SoundPlayer() : PooledPlayer(engine::MixerGroup::Effects) {}

    const std::string &audioFileLocation() const { return _audioFileLocation; }
    void setAudioFileLocation(std::string location) { _audioFileLocation = std::move(location); }

    void created() override;

private:
    bool isMuted() const override { return Mute(); }

    static Clip load(std::string_view path, IncludeAudioFileLocaiton mode = IncludeAudioFileLocaiton::Auto);
    static Clip loadFromBundle(std::string_view bundle, std::string_view path);
    static Source start(const Clip &clip, Request request, bool hasPriority = false);
    static void start3D(const Clip &clip, Request request);

    std::string _audioFileLocation = "audio/";
    engine::MixerGroup priorityGroup = engine::MixerGroup::PriorityEffects;
};
