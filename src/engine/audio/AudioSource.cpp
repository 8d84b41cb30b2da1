/*
 * Plays a clip by the game's own clock, with a voice that makes it heard when the device allows.
 * playFrom() ends what went before and registers with Audio, whose step() then drives the step()
 * here: it renews the voice, moves the position and raises onEnd.
 */
#include "engine/audio/AudioSource.h"

#include "engine/audio/Audio.h"
#include "engine/audio/Voice.h"
#include "engine/object/Register.h"

namespace engine {

REGISTER(AudioSource, Component) {
    field("clip", &AudioSource::clip);
    field("volume", &AudioSource::volume);
    field("pitch", &AudioSource::pitch);
    field("loop", &AudioSource::loop);
    field("group", &AudioSource::group);
    method("play", &AudioSource::play);
    method("stop", &AudioSource::stop);
}

constexpr float lowestPitch = 0.01f;
// A short sound that comes later than this after its cause is worse than none.
constexpr float longestDelay = 0.15f;

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() = default;

void AudioSource::play() {
    playFrom(0);
}

void AudioSource::playFrom(float seconds) {
    stop();
    // Held apart from the public field, so a change of clip during play waits for the next play.
    _playing = clip;
    _position = seconds;
    _isPlaying = true;
    Audio::follow(*this);
    sound();
}

void AudioSource::stop() {
    _isPlaying = false;
    if (_voice)
        _voice->hush();
    Audio::letEnd(std::move(_voice));
}

float AudioSource::speed() const {
    // The floor keeps time moving: at a pitch of 0 the position would stand still and the end
    // would not come.
    return std::max(pitch * Mixer::pitch(group), lowestPitch);
}

void AudioSource::sound() {
    // Tried again at each step, so a voice lost with its device is replaced on the next one.
    if (!_voice && _playing && _playing->length() > 0 && Audio::isOpen() &&
        (_position < longestDelay || loop || !_playing->isPreloaded()))
        _voice = std::make_unique<Voice>(*_playing, loop, _position);
    if (!_voice)
        return;
    _voice->set(std::clamp(volume, 0.0f, 1.0f) * Mixer::volume(group), speed());
    _voice->step();
}

void AudioSource::step(float seconds) {
    if (!_isPlaying)
        return;
    sound();
    const float length = _playing ? _playing->length() : 0;
    // At pitch 2, a step of 0.02 seconds moves the position by 0.04. A loop of 3 seconds that
    // reaches 3.01 goes on from 0.01.
    _position += seconds * speed();
    if (loop && length > 0)
        _position = std::fmod(_position, length);
    if (_position < length)
        return;
    // Cleared before onEnd is raised, so a listener can start the source again.
    _isPlaying = false;
    if (_voice && _voice->loops()) // the loop was ended while it played
        _voice->hush();
    Audio::letEnd(std::move(_voice));
    onEnd.raise();
}

} // namespace engine
