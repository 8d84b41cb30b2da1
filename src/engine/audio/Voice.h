#pragma once

#include "engine/audio/AudioClip.h"

namespace engine {

// Hands out a clip piece by piece.
class SoundStream {
public:
    virtual ~SoundStream() = default;
    // Empty when the next piece isn't unpacked yet, or at the end.
    virtual std::vector<short> next() = 0;
    virtual bool isAtEnd() const = 0;

    // A long clip may begin so many seconds later.
    static std::unique_ptr<SoundStream> of(AudioClip &clip, bool loops, float from);
};

// One sound on the open sound device. It keeps the device supplied for a second ahead, so that a slow frame isn't
// heard.
class Voice {
public:
    Voice(AudioClip &clip, bool loops, float from);
    ~Voice();
    Voice(const Voice &) = delete;
    Voice &operator=(const Voice &) = delete;

    void set(float volume, float pitch);
    void step();
    // Fades within a moment, since a sound that breaks off clicks, and has ended then.
    void hush();
    bool loops() const { return _loops; }
    // Everything was heard; also true when the device had no place for another sound.
    bool hasEnded() const { return _hasEnded; }

private:
    void supply();

    std::unique_ptr<SoundStream> _stream;
    int _format;
    int _rate;
    bool _loops;
    unsigned _source = 0;
    std::vector<unsigned> _buffers;
    std::vector<unsigned> _free; // of the buffers
    int _stepsLeft = 0;          // of a hushed one
    bool _hasEnded = false;
};

} // namespace engine
