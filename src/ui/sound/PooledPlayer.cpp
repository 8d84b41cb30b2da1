/*
 * Plays short sounds on a pool of audio sources that are child objects of this one. Clips come
 * from clipAt() or clipInBundle(), which share one cache, and go to play(). That arranges the
 * callback, drops echoes and muted sounds, and borrows a source from takeSource(). A source goes
 * back to the pool by itself, as one that no longer plays counts as free.
 */
#include "ui/sound/PooledPlayer.h"

#include "core/contexts/Game.h"
#include "engine/base/Log.h"
#include "engine/object/Register.h"
#include "server/bundles/AssetBundleLoader.h"

using namespace engine;

REGISTER(PooledPlayer, Component) {
    field("mixerGroup", &PooledPlayer::mixerGroup);
    field("_sourceCount", &PooledPlayer::_sourceCount);
    field("_sourceMax", &PooledPlayer::_sourceMax);
    field("_expandable", &PooledPlayer::_expandable);
}

void PooledPlayer::fillPool() {
    // Tops the pool up, so a repeated call adds nothing to a full one.
    while (std::ssize(_sources) < _sourceCount)
        addSource();
}

PooledPlayer::Source PooledPlayer::addSource() {
    const Source source = SceneObject::make("source", &object())->add<AudioSource>();
    source->group = mixerGroup;
    return _sources.emplace_back(source);
}

PooledPlayer::Source PooledPlayer::takeSource(bool forcePlay) {
    // Must come before the loop, which dereferences every entry.
    std::erase(_sources, Source()); // callers hold looping ones, and may have destroyed them
    for (const Source &source : _sources)
        if (!source->isPlaying())
            return source;
    // With a maximum of 8 and all 8 busy, an ordinary sound gets null and is dropped. A forced one
    // gets a ninth source, which stays in the pool.
    return forcePlay || (_expandable && std::ssize(_sources) < _sourceMax) ? addSource() : nullptr;
}

bool PooledPlayer::hasJustBegun(const Clip &clip) const {
    constexpr float moment = 0.03f; // the ear takes two for one
    // Runs before takeSource() has cleared the list, hence the test for null. A source at 0.02
    // seconds counts as just begun, one at 0.03 doesn't.
    return std::ranges::any_of(_sources, [&](const Source &source) {
        return source && source->isPlaying() && source->clip == clip && source->position() < moment;
    });
}

PooledPlayer::Clip PooledPlayer::cached(const std::string &key, const std::string &place,
                                        const std::function<Clip()> &load) {
    // A null entry counts as unknown and is loaded again. Failures aren't stored either, so each
    // later request tries anew.
    if (const auto known = _clipsCache.find(key); known != _clipsCache.end() && known->second)
        return known->second;
    if (const Clip clip = load())
        return _clipsCache[key] = clip;
    log::warning("Could not load the sound effect: " + place);
    return nullptr;
}

PooledPlayer::Clip PooledPlayer::clipAt(std::string_view path, const std::string &location,
                                        const std::function<Clip()> &load) {
    return cached(std::string(path), location + std::string(path), load);
}

PooledPlayer::Clip PooledPlayer::clipInBundle(std::string_view bundle, std::string_view path) {
    // The bar keeps keys apart that a slash would merge: bundle "a/b" with "c" and bundle "a" with
    // "b/c" would both be "a/b/c". The form with the slash is for the log.
    const auto joined = [&](char between) { return std::string(bundle) + between + std::string(path); };
    return cached(joined('|'), joined('/'),
                  [&] { return AssetBundleLoader::LoadObjectFromBundle<AudioClip>(bundle, path); });
}

void PooledPlayer::callBack(const Clip &clip, Request &request) {
    if (!request.callback)
        return;
    // A clip of 3 seconds at pitch 2 calls back after 1.5. A pitch of 0 or less has no such end,
    // so the callback comes a frame later, as it does without a clip.
    if (clip && request.pitch > 0)
        Game::DelayedCallback(std::move(request.callback), clip->length() / request.pitch);
    else
        Game::WaitOneFrame(std::move(request.callback));
}

PooledPlayer::Source PooledPlayer::play(const Clip &clip, MixerGroup group, Request request) {
    // Ahead of all checks, so that a caller who waits for the end is called even if the sound is
    // dropped. It moves the callback out of the request, which isn't asked for it again.
    callBack(clip, request);
    // Looping and forced sounds are exempt. A looping one is held by its caller, who needs a
    // source of its own.
    const bool isEcho = clip && !request.forcePlay && !request.looping && hasJustBegun(clip);
    const Source source = clip && !isEcho && !isMuted() ? takeSource(request.forcePlay) : nullptr;
    if (!source)
        return nullptr;
    // A pooled source still has the settings of its last sound, so each of these is written anew
    // before it plays.
    source->group = group;
    source->pitch = request.pitch;
    source->volume = request.volume;
    source->clip = clip;
    source->loop = request.looping;
    source->play();
    return source;
}
