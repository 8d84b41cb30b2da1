#pragma once

#define AL_ALEXT_PROTOTYPES
#include <AL/alc.h>
#include <AL/alext.h>
#include <atomic>
#include <cmath>
#include <dlfcn.h>
#include <vector>

// For as long as they live, they are the only sound device, and the test hears what plays on it.
class Headphones {
public:
    Headphones() {
        areUsed = true;
        timesOpened = 0;
    }
    Headphones(const Headphones &) = delete;
    ~Headphones() {
        pullOut();
        areUsed = false;
    }

    void plugIn() { arePluggedIn = true; }
    // A device that was lost never comes back: the next one is another.
    void pullOut() {
        arePluggedIn = false;
        device = nullptr;
    }

    // How loud it is at the end of so many seconds.
    float hear(double seconds) {
        std::vector<short> samples(std::size_t(std::lround(seconds * rate)));
        if (device)
            alcRenderSamplesSOFT(device, samples.data(), ALCsizei(samples.size()));
        return samples.back();
    }

    static constexpr int rate = 8000;
    static inline std::atomic<bool> areUsed = false;
    static inline std::atomic<bool> arePluggedIn = false;
    static inline std::atomic<ALCdevice *> device = nullptr;
    static inline std::atomic<int> timesOpened = 0; // or tried in vain
};

// In place of the library's own.
extern "C" [[gnu::weak]] ALCdevice *alcOpenDevice(const char *name) {
    static const auto open = reinterpret_cast<decltype(&alcOpenDevice)>(dlsym(RTLD_NEXT, "alcOpenDevice"));
    if (!Headphones::areUsed)
        return open(name);
    ++Headphones::timesOpened;
    return Headphones::device = Headphones::arePluggedIn ? alcLoopbackOpenDeviceSOFT(nullptr) : nullptr;
}
extern "C" [[gnu::weak]] ALCcontext *alcCreateContext(ALCdevice *device, const int *wishes) {
    static const auto create = reinterpret_cast<decltype(&alcCreateContext)>(dlsym(RTLD_NEXT, "alcCreateContext"));
    constexpr int format[] = {ALC_FORMAT_CHANNELS_SOFT,
                              ALC_MONO_SOFT,
                              ALC_FORMAT_TYPE_SOFT,
                              ALC_SHORT_SOFT,
                              ALC_FREQUENCY,
                              Headphones::rate,
                              0};
    return create(device, Headphones::areUsed ? format : wishes);
}
extern "C" [[gnu::weak]] void alcGetIntegerv(ALCdevice *device, int what, int count, int *values) {
    static const auto get = reinterpret_cast<decltype(&alcGetIntegerv)>(dlsym(RTLD_NEXT, "alcGetIntegerv"));
    get(device, what, count, values);
    if (Headphones::areUsed && what == ALC_CONNECTED)
        *values = device == Headphones::device;
}
