/*
 * Plays voices through the one live player, with a mute switch and a mixer group apart from those
 * of `SoundPlayer`. The static methods find a clip, by path or in a bundle, and hand it to
 * `start`, which uses the pool of the player in `live`. A null clip goes there too, so that the
 * callback still comes. Ducking stands apart from this: it only moves the mixer between two
 * snapshots, and playing a voice doesn't start it.
 */
#include "ui/sound/VoicePlayer.h"

#include "core/contexts/Game.h"
#include "data/tables/LocalizationLoader.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "ui/sound/OnlyPlayer.h"
#include "ui/sound/SoundSwitch.h"

using namespace engine;

namespace {

Static<Ref<VoicePlayer>> live;
constexpr SoundSwitch voices{"voicesMuted", "VoicesVolume"};

} // namespace

REGISTER(VoicePlayer, PooledPlayer) {
    field("soundFileLocation", &VoicePlayer::soundFileLocation);
    property("Mute", &VoicePlayer::Mute, &VoicePlayer::setMute);
}

void VoicePlayer::created() {
    if (becomeOnlyPlayer(*this, *live))
        fillPool();
}

Ref<VoicePlayer> VoicePlayer::Singleton() {
    return *live;
}

bool VoicePlayer::Mute() {
    return voices.isMuted();
}

void VoicePlayer::setMute(bool mute) {
    voices.setMuted(mute);
}

VoicePlayer::Clip VoicePlayer::loadFromBundle(std::string_view bundle, std::string_view path) {
    return *live ? (*live)->clipInBundle(bundle, path) : nullptr;
}

void VoicePlayer::start(const Clip &clip, Request request) {
    // The request is moved only where there is a player; otherwise `callBack` still needs it
    // whole.
    if (const Ref<VoicePlayer> player = *live)
        player->play(clip, player->mixerGroup, std::move(request));
    else
        callBack(clip, request);
}

void VoicePlayer::PlayVoice(std::string_view path, float volume, float pitch, bool forcePlay, Callback callback) {
    Clip clip;
    if (const Ref<VoicePlayer> player = *live) {
        const std::string &location = player->soundFileLocation;
        // The path is tried below `soundFileLocation` only; there is no second attempt without it.
        clip = player->clipAt(path, location, [&] { return Resources::load<AudioClip>(location + std::string(path)); });
    }
    start(clip, {volume, pitch, forcePlay, std::move(callback)});
}

void VoicePlayer::PlayVoiceFromAssetBundle(std::string_view bundle, std::string_view path, float volume, float pitch,
                                           bool forcePlay, Callback callback) {
    start(loadFromBundle(bundle, path), {volume, pitch, forcePlay, std::move(callback)});
}

void VoicePlayer::PlayLocalizedVoiceFromAssetBundle(std::string_view bundle, std::string_view path, float volume,
                                                    float pitch, bool forcePlay, bool fallbackEnglish,
                                                    Callback callback) {
    // For "guide" and the code "de" this looks in "guide_de", and then in "guide_en" if the
    // fallback is allowed.
    Clip clip = loadFromBundle(std::string(bundle) + "_" + LocalizationLoader::MyLanguageCode(), path);
    if (!clip && fallbackEnglish)
        clip = loadFromBundle(std::string(bundle) + "_en", path);
    start(clip, {volume, pitch, forcePlay, std::move(callback)});
}

void VoicePlayer::DuckAudio(float fadeOutTime) {
    Mixer::toSnapshot("VoicesCalled", fadeOutTime);
}

void VoicePlayer::UnDuckAudio(float fadeInTime) {
    Mixer::toSnapshot("Base", fadeInTime);
}

void VoicePlayer::DuckAudioForDuration(float time, float fadeTime) {
    DuckAudio(fadeTime);
    // The time counts from the call, so it includes the fade down: with 5 and 0.5, the sound
    // begins to come back at 5 and is back at 5.5.
    Game::DelayedCallback([fadeTime] { UnDuckAudio(fadeTime); }, time);
}
