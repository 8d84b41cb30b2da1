#pragma once

#include "engine/audio/SoundFile.h"
#include "engine/object/Ref.h"

#include <atomic>
#include <string_view>

namespace engine {

// The samples of a short sound, unpacked once on the audio thread and shared by all that play it.
struct Samples {
    std::vector<short> values; // to be read when the flag is set
    std::atomic<bool> isReady = false;
};

// A sound that can be played: a file of the assets or a download. Short ones are kept unpacked; long ones, such as
// music, are unpacked while they play. A file that can't be read is a clip without length.
class AudioClip final : public Object {
    REGISTERED;

public:
    // From the bytes of a sound file.
    static Ref<AudioClip> make(std::string bytes);
    static Ref<AudioClip> ofFile(const std::string &path);

    // For whoever made it from bytes. What plays of it goes on.
    void destroy();

    float length() const { return _length; } // in seconds
    int rate() const { return _rate; }
    int channels() const { return _channels; }
    const SoundOrigin &origin() const { return _origin; }

    // Whether the whole clip is kept in memory while it is loaded.
    bool isPreloaded() const;
    // Frees the samples; the next play unpacks them again.
    void unload() { _samples.reset(); }
    // None for a long clip.
    std::shared_ptr<const Samples> samples();

private:
    explicit AudioClip(SoundOrigin origin);

    SoundOrigin _origin;
    float _length;
    int _rate;
    int _channels;
    std::shared_ptr<Samples> _samples;
};

} // namespace engine
