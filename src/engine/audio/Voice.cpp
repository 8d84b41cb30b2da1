/*
 * Plays one stream on an OpenAL source, through four buffers that are used again and again. step()
 * has to be called regularly: it takes back the buffers that were played, fills them with the next
 * pieces and starts the source when it isn't playing.
 */
#include "engine/audio/Voice.h"

#include <AL/al.h>

namespace engine {

constexpr int buffersAhead = 4;

Voice::Voice(AudioClip &clip, bool loops, float from)
    : _stream(SoundStream::of(clip, loops, from)),
      _format(clip.channels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16),
      _rate(clip.rate()),
      _loops(loops),
      _buffers(buffersAhead) {
    // Clears an older error, so that the check below speaks of the new source. Without a source
    // the voice counts as ended from the start.
    alGetError();
    alGenSources(1, &_source);
    if (alGetError() != AL_NO_ERROR) {
        _source = 0;
        _hasEnded = true;
        return;
    }
    alSourcei(_source, AL_SOURCE_RELATIVE, AL_TRUE); // straight ahead, wherever the listener is
    alGenBuffers(buffersAhead, _buffers.data());
    _free = _buffers;
}

Voice::~Voice() {
    if (!_source)
        return;
    // The source goes first, since OpenAL doesn't delete buffers that are still queued on one.
    alDeleteSources(1, &_source);
    alDeleteBuffers(buffersAhead, _buffers.data());
}

void Voice::set(float volume, float pitch) {
    if (!_source)
        return;
    alSourcef(_source, AL_GAIN, volume);
    alSourcef(_source, AL_PITCH, pitch);
}

void Voice::step() {
    if (_stepsLeft > 0 && --_stepsLeft == 0)
        _hasEnded = true;
    if (_hasEnded)
        return;
    supply();
    // A stopped source isn't yet the end: with all four buffers free, the stream decides, since
    // its next piece may still be on its way.
    ALint state = 0;
    alGetSourcei(_source, AL_SOURCE_STATE, &state);
    if (state == AL_PLAYING)
        return;
    // At first, and when the supply ran out in a very long frame.
    if (_free.size() < _buffers.size())
        alSourcePlay(_source);
    else
        _hasEnded = _stream->isAtEnd();
}

void Voice::hush() {
    constexpr int enough = 5; // for the device to notice
    if (_source)
        alSourcef(_source, AL_GAIN, 0);
    // Counted down in step(), so the voice ends at the fifth step from here.
    _stepsLeft = enough;
}

void Voice::supply() {
    ALint played = 0;
    alGetSourcei(_source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        ALuint buffer = 0;
        alSourceUnqueueBuffers(_source, 1, &buffer);
        _free.push_back(buffer);
    }
    while (!_free.empty()) {
        const std::vector<short> piece = _stream->next();
        // The buffer stays free and is tried again at the next step.
        if (piece.empty())
            return;
        alBufferData(_free.back(), _format, piece.data(), ALsizei(piece.size() * sizeof(short)), _rate);
        alSourceQueueBuffers(_source, 1, &_free.back());
        _free.pop_back();
    }
}

} // namespace engine
