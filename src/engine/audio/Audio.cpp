#include "engine/audio/Audio.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/Voice.h"
#include "engine/base/Static.h"
#include "engine/base/Time.h"
#include "engine/device/Worker.h"

#include <AL/alc.h>
#include <AL/alext.h>
#include <cstdlib>
#include <future>

namespace engine {

namespace {

// The sound device, or none. It is opened and closed on the audio thread, since that takes as long as the system's
// sound server likes.
class Speaker {
public:
    ~Speaker() { close(); }

    // Puts the device that is there now in the place of the old one, on which nothing may play any more.
    void open(Worker &thread) {
        _isOpening = true;
        thread.run([this] {
            close();
            _device = alcOpenDevice(nullptr);
            _context = _device ? alcCreateContext(_device, nullptr) : nullptr;
            _isOpen = _context && alcMakeContextCurrent(_context);
            _isOpening = false;
        });
    }
    void close() {
        _isOpen = false;
        alcMakeContextCurrent(nullptr);
        if (_context)
            alcDestroyContext(std::exchange(_context, nullptr));
        if (_device)
            alcCloseDevice(std::exchange(_device, nullptr));
    }
    bool isOpen() const { return _isOpen; }
    bool isOpening() const { return _isOpening; }
    // An open device stays silent for good when its sound server has ended, or its headphones were pulled out.
    bool isLost() const {
        ALCint isConnected = ALC_TRUE;
        alcGetIntegerv(_device, ALC_CONNECTED, 1, &isConnected);
        return !isConnected;
    }
    void giveUp() { _isOpen = false; }

private:
    ALCdevice *_device = nullptr;
    ALCcontext *_context = nullptr;
    std::atomic<bool> _isOpen = false;
    std::atomic<bool> _isOpening = false;
};

// In seconds, between two looks at the device. They grow while there is none.
constexpr double shortestPause = 2;
constexpr double longestPause = 15;
constexpr double longestFirstPause = 60; // many computers never have one, and the system complains at each look

struct State {
    Speaker speaker;
    bool isAsked = false;
    double pause = shortestPause;
    bool hadDevice = false;
    double nextLook = 0;
    std::vector<Ref<AudioSource>> sources;
    std::vector<std::unique_ptr<Voice>> ending;
    std::unique_ptr<Worker> thread; // ends first: it may still be opening the speaker
};
Static<State> state;
bool wantsDevice = true; // a matter of the program, so it outlasts a restart of the game

// A sound server that doesn't answer must not keep the program from ending.
void closeAtExit() {
    constexpr std::chrono::seconds longestWait(1);
    const auto closed = std::make_shared<std::promise<void>>();
    Audio::thread().run([closed] {
        state->speaker.close();
        closed->set_value();
    });
    closed->get_future().wait_for(longestWait);
}

constexpr std::size_t mostEnding = 32; // in a game that runs faster than its sounds

} // namespace

Worker &Audio::thread() {
    if (!state->thread)
        state->thread = std::make_unique<Worker>();
    return *state->thread;
}

void Audio::doWithoutDevice() {
    wantsDevice = false;
}

bool Audio::isOpen() {
    state->isAsked = wantsDevice;
    return state->speaker.isOpen();
}

void Audio::keepOpen() {
    const double now = Time::sinceStart();
    if (!state->isAsked || state->speaker.isOpening() || now < state->nextLook)
        return;
    if (!state->speaker.isOpen()) {
        state->ending.clear();
        state->speaker.open(thread());
        [[maybe_unused]] static const int once = std::atexit(closeAtExit);
        state->pause = std::min(state->pause * 2, state->hadDevice ? longestPause : longestFirstPause);
    } else if (!state->speaker.isLost()) {
        state->pause = shortestPause;
        state->hadDevice = true;
    } else {
        state->speaker.giveUp();
        for (const Ref<AudioSource> &source : state->sources)
            if (source)
                source->_voice.reset();
        return; // the next frame opens another: what was destroyed in this one still has its voice
    }
    state->nextLook = now + state->pause;
}

void Audio::follow(AudioSource &source) {
    if (!std::exchange(source._isKnown, true))
        state->sources.push_back(&source);
}

void Audio::letEnd(std::unique_ptr<Voice> voice) {
    if (!voice)
        return;
    if (state->ending.size() == mostEnding)
        state->ending.erase(state->ending.begin());
    state->ending.push_back(std::move(voice));
}

void Audio::step() {
    keepOpen();
    Mixer::step(Time::frame());
    // By index: the end of one sound may begin others.
    for (std::size_t i = 0; i < state->sources.size(); ++i)
        if (AudioSource *source = state->sources[i].get())
            source->step(Time::frame());
    std::erase_if(state->sources,
                  [](const Ref<AudioSource> &source) { return !source || !(source->_isKnown = source->isPlaying()); });
    for (const auto &voice : state->ending)
        voice->step();
    std::erase_if(state->ending, [](const std::unique_ptr<Voice> &voice) { return voice->hasEnded(); });
}

// At once, since a phone may give the game no further frame.
void Audio::pause(bool paused) {
    Mixer::setPaused(paused);
    for (const Ref<AudioSource> &source : state->sources)
        if (source && source->isPlaying())
            source->sound();
    if (paused)
        for (const auto &voice : state->ending)
            voice->hush();
}

} // namespace engine
