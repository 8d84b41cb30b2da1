/*
 * Makes clips from files or from bytes, and keeps the samples of those of up to 10 seconds. The
 * constructor opens the sound for its length, rate and channels, then has it unpacked on the audio
 * thread; samples() hands out the shared result, which may still be filling.
 */
#include "engine/audio/AudioClip.h"

#include "engine/audio/Audio.h"
#include "engine/base/Log.h"
#include "engine/device/Worker.h"
#include "engine/object/Register.h"
#include "engine/object/Resources.h"

namespace engine {

REGISTER(AudioClip, Object) {}

static Ref<Object> read(const std::string &file, const std::string &) {
    const Ref<AudioClip> clip = AudioClip::ofFile(file);
    if (clip->length() == 0)
        log::warning("can't read the sound " + file);
    return clip;
}
static const Resources::Registration kind(ClassInfo::of<AudioClip>(),
                                          {"audio", {".ogg", ".wav", ".flac", ".opus", ".mp3"}, read});

constexpr float longestPreloaded = 10;

AudioClip::AudioClip(SoundOrigin origin) : _origin(std::move(origin)) {
    const SoundFile file(_origin);
    _length = file.length();
    _rate = file.rate();
    _channels = file.channels();
    samples(); // soon ready for the first play
}

Ref<AudioClip> AudioClip::make(std::string bytes) {
    return new AudioClip({{}, std::make_shared<const std::string>(std::move(bytes))});
}

Ref<AudioClip> AudioClip::ofFile(const std::string &path) {
    return new AudioClip({path});
}

void AudioClip::destroy() {
    retire();
    delete this;
}

bool AudioClip::isPreloaded() const {
    return _length <= longestPreloaded;
}

std::shared_ptr<const Samples> AudioClip::samples() {
    if (!isPreloaded())
        return nullptr;
    if (!_samples) {
        _samples = std::make_shared<Samples>();
        // The job has its own copies of the origin and the samples pointer, so it can finish after
        // unload() or destroy(). The extra frame makes up for the product being cut to a whole
        // number. The flag is set last, since the values are read without a lock.
        Audio::thread().run([samples = _samples, origin = _origin, count = std::size_t(_length * float(_rate)) + 1] {
            samples->values = SoundFile(origin).read(count);
            samples->isReady = true;
        });
    }
    return _samples;
}

} // namespace engine
