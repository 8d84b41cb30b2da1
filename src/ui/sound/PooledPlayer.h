#pragma once

#include "engine/audio/AudioSource.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// The base of `SoundPlayer` and `VoicePlayer`: plays many clips at once from a pool of sources, and keeps the clips
// that it has loaded. When every source is busy and the pool may not grow, a sound is dropped, unless it is forced. So
// is one that has begun a moment ago: twenty cards that fall at once whistle once, and not twenty times as loud.
class PooledPlayer : public engine::Component {
    REGISTERED;

public:
    using Callback = std::function<void()>;
    using Clip = engine::Ref<engine::AudioClip>;
    using Source = engine::Ref<engine::AudioSource>;

protected:
    // How a clip is to be played.
    struct Request {
        float volume = 1;
        float pitch = 1;
        bool forcePlay = false;
        Callback callback;
        bool looping = false;
    };

    explicit PooledPlayer(engine::MixerGroup group) : mixerGroup(group) {}

    void fillPool();

    // Null, with a warning, when there is no such clip. The first is kept under `path`, wherever `load` finds it.
    Clip clipAt(std::string_view path, const std::string &location, const std::function<Clip()> &load);
    Clip clipInBundle(std::string_view bundle, std::string_view path);

    // Null when it isn't heard. The callback comes all the same.
    Source play(const Clip &clip, engine::MixerGroup group, Request request);
    // After the time that the clip takes; in the next frame when there is none.
    static void callBack(const Clip &clip, Request &request);

    engine::MixerGroup mixerGroup;

private:
    virtual bool isMuted() const = 0;

    Clip cached(const std::string &key, const std::string &place, const std::function<Clip()> &load);
    bool hasJustBegun(const Clip &clip) const;
    Source takeSource(bool forcePlay);
    Source addSource();

    int _sourceCount = 3; // at first
    int _sourceMax = 10;
    bool _expandable = true;

    std::map<std::string, Clip> _clipsCache;
    std::vector<Source> _sources;
};
