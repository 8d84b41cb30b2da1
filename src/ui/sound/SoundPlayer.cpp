/*
 * Finds a clip by path, by bundle or by a key of the table sound_effects, and plays it through the
 * one live player. The static methods reduce their arguments to a clip and a `Request` and meet in
 * `start`, except those for 3D, which meet in `start3D`. The loaders give null when there is no
 * clip or no player, and that null is passed on instead of ending the call, because the callback
 * has to come even then. `live` is the state they share, and `created` is where a player takes
 * that place.
 */
#include "ui/sound/SoundPlayer.h"

#include "data/tables/TypeSelect.h"
#include "engine/base/Static.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"
#include "engine/value/Json.h"
#include "engine/value/Random.h"
#include "ui/sound/OnlyPlayer.h"
#include "ui/sound/SoundSwitch.h"

using namespace engine;

namespace {

// Null while there is no player, so the loaders and `start` test it before they use it.
Static<Ref<SoundPlayer>> live;
constexpr SoundSwitch sounds{"soundMute", "SFXVolume"};

} // namespace

REGISTER(SoundPlayer, PooledPlayer) {
    field("audioFileLocation", &SoundPlayer::_audioFileLocation);
    field("priorityGroup", &SoundPlayer::priorityGroup);
    property("Mute", &SoundPlayer::Mute, &SoundPlayer::setMute);
}

void SoundPlayer::created() {
    // The pool is filled only for the player that takes the place in `live`.
    if (becomeOnlyPlayer(*this, *live))
        fillPool();
}

Ref<SoundPlayer> SoundPlayer::Singleton() {
    return *live;
}

bool SoundPlayer::Mute() {
    return sounds.isMuted();
}

// Sets the preference and the mixer's parameter together, and does nothing when the switch already
// stands that way. It works without a player.
void SoundPlayer::setMute(bool mute) {
    sounds.setMuted(mute);
}

SoundPlayer::Clip SoundPlayer::load(std::string_view path, IncludeAudioFileLocaiton mode) {
    if (!*live)
        return nullptr;
    const std::string &location = (*live)->_audioFileLocation;
    // With the location "audio/", Auto looks for "bell" at "audio/bell" and then at "bell". Yes
    // stops after the first, even if it is null, and No skips it, so that the clip is still null
    // and the plain path is loaded.
    return (*live)->clipAt(path, location, [&] {
        Clip clip;
        if (mode != IncludeAudioFileLocaiton::No)
            clip = Resources::load<AudioClip>(location + std::string(path));
        return clip || mode == IncludeAudioFileLocaiton::Yes ? clip : Resources::load<AudioClip>(path);
    });
}

SoundPlayer::Clip SoundPlayer::loadFromBundle(std::string_view bundle, std::string_view path) {
    return *live ? (*live)->clipInBundle(bundle, path) : nullptr;
}

SoundPlayer::Source SoundPlayer::start(const Clip &clip, Request request, bool hasPriority) {
    // Without a player nobody would run the callback, so `callBack` is called here directly.
    if (const Ref<SoundPlayer> player = *live)
        return player->play(clip, hasPriority ? player->priorityGroup : player->mixerGroup, std::move(request));
    callBack(clip, request);
    return nullptr;
}

void SoundPlayer::PlaySound(std::string_view path, float volume, float pitch, bool forcePlay, Callback callback,
                            IncludeAudioFileLocaiton includeAudioFileLocation) {
    PlaySoundClip(load(path, includeAudioFileLocation), volume, pitch, forcePlay, std::move(callback));
}

void SoundPlayer::PlayRandomSound(const std::vector<std::string> &paths, float volume, float pitch, bool forcePlay,
                                  Callback callback) {
    // There is nothing to pick from an empty list, so the clip is null and only the callback is
    // left to come.
    const Clip clip = paths.empty() ? nullptr : load(Random::global().pick(paths));
    PlaySoundClip(clip, volume, pitch, forcePlay, std::move(callback));
}

void SoundPlayer::PlaySoundClip(const Clip &clip, float volume, float pitch, bool forcePlay, Callback callback) {
    start(clip, {volume, pitch, forcePlay, std::move(callback)});
}

// A bundle's sound is written as a list inside a text inside a list: ["bundle","[\"fair\",\"bell\"]"].
SoundPlayer::Place SoundPlayer::placeOf(const std::string &cell) {
    // Any other cell is a plain path and comes back whole with no bundle. An empty cell thus gives
    // an empty path as well.
    if (!cell.starts_with(R"(["bundle",)"))
        return {"", cell};
    // The outer list is decoded first, and its second element is a text that has to be decoded
    // again: the cell above gives ["fair","bell"], so the bundle is "fair" and the path "bell".
    const Value names = json::decode(json::decode(cell)[1].text());
    if (names[0].text().empty() || names[1].text().empty())
        return {};
    return {std::string(names[0].text()), std::string(names[1].text())};
}

void SoundPlayer::PlaySoundFromKey(std::string_view key, float volume, float pitch, bool forcePlay, Callback callback) {
    const auto table = TypeSelect::Select("sound_effects");
    const auto row = table ? table->where("name", "=", Value(key))->first() : nullptr;
    // A missing table or row counts as an empty cell, which leads to the warning below.
    const Place place = placeOf(row ? row->getString("path") : "");
    Clip clip;
    // The bundle is tested first, since a place in a bundle has a path too. A plain path from the
    // table is loaded with No, so `_audioFileLocation` isn't put before it.
    if (!place.bundle.empty())
        clip = loadFromBundle(place.bundle, place.path);
    else if (!place.path.empty())
        clip = load(place.path, IncludeAudioFileLocaiton::No);
    else
        log::warning("the table sound_effects has no sound for " + std::string(key));
    PlaySoundClip(clip, volume, pitch, forcePlay, std::move(callback));
}

void SoundPlayer::PlayPrioritySound(std::string_view path, float volume, float pitch, bool forcePlay,
                                    Callback callback) {
    PlayPrioritySoundClip(load(path), volume, pitch, forcePlay, std::move(callback));
}

void SoundPlayer::PlayPrioritySoundClip(const Clip &clip, float volume, float pitch, bool forcePlay, Callback callback,
                                        bool looping) {
    start(clip, {volume, pitch, forcePlay, std::move(callback), looping}, true);
}

SoundPlayer::Source SoundPlayer::PlayLoopingSound(std::string_view path, bool looping, float volume, float pitch,
                                                  bool forcePlay, Callback callback) {
    return PlayLoopingSoundClip(load(path), looping, volume, pitch, forcePlay, std::move(callback));
}

SoundPlayer::Source SoundPlayer::PlayLoopingSoundClip(const Clip &clip, bool looping, float volume, float pitch,
                                                      bool forcePlay, Callback callback) {
    return start(clip, {volume, pitch, forcePlay, std::move(callback), looping});
}

void SoundPlayer::PlaySoundFromAssetBundle(std::string_view bundle, std::string_view path, float volume, float pitch,
                                           bool forcePlay, Callback callback) {
    PlaySoundClip(loadFromBundle(bundle, path), volume, pitch, forcePlay, std::move(callback));
}

void SoundPlayer::PlayRandomSoundFromAssetBundle(std::string_view bundle, const std::vector<std::string> &paths,
                                                 float volume, float pitch, bool forcePlay, Callback callback) {
    const Clip clip = paths.empty() ? nullptr : loadFromBundle(bundle, Random::global().pick(paths));
    PlaySoundClip(clip, volume, pitch, forcePlay, std::move(callback));
}

void SoundPlayer::start3D(const Clip &clip, Request request) {
    // Only a clip that would be heard throws, and then the callback doesn't come. When muted or
    // without a clip, the call ends as the others do, with the callback.
    if (clip && !Mute())
        throw std::logic_error("3D Sound playing has not been implemented yet");
    callBack(clip, request);
}

void SoundPlayer::PlaySound3D(std::string_view path, glm::vec3, float volume, float pitch, Callback callback) {
    start3D(load(path), {volume, pitch, false, std::move(callback)});
}

void SoundPlayer::PlaySoundFromAssetBundle3D(std::string_view bundle, std::string_view path, glm::vec3, float volume,
                                             float pitch, Callback callback) {
    start3D(loadFromBundle(bundle, path), {volume, pitch, false, std::move(callback)});
}
