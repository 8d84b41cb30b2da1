/*
 * Supplies a voice with samples in pieces of a quarter second, in one of two ways that of() picks
 * by the clip's length. A short clip is copied out of its shared samples; a long one is unpacked
 * by jobs on the audio thread into a queue that next() empties. An empty piece means that nothing
 * is there at the moment, and isAtEnd() tells whether to go on asking.
 */
#include "engine/audio/Audio.h"
#include "engine/audio/Voice.h"
#include "engine/device/Worker.h"

#include <deque>
#include <mutex>

namespace engine {

namespace {

constexpr float pieceLength = 0.25f;

// A short clip, cut into pieces that copy quickly.
class PreloadedStream final : public SoundStream {
public:
    // Needs a preloaded clip, since samples() gives null for a long one. Frames are cut to a whole
    // number before the channels are multiplied in, so a piece doesn't split a frame: 22050 a
    // second in stereo make 5512 frames, or 11024 samples.
    PreloadedStream(AudioClip &clip, bool loops)
        : _samples(clip.samples()),
          _piece(std::size_t(float(clip.rate()) * pieceLength) * std::size_t(clip.channels())),
          _loops(loops) {}

    std::vector<short> next() override {
        if (!_samples->isReady)
            return {};
        const std::vector<short> &all = _samples->values;
        if (_loops && _position == all.size())
            _position = 0;
        const std::size_t end = std::min(_position + _piece, all.size());
        std::vector<short> piece(all.begin() + long(_position), all.begin() + long(end));
        _position = end;
        return piece;
    }
    bool isAtEnd() const override {
        // An empty loop counts as ended, since starting over would give it nothing to play.
        return _samples->isReady && _position == _samples->values.size() && (!_loops || _samples->values.empty());
    }

private:
    std::shared_ptr<const Samples> _samples;
    std::size_t _piece;
    std::size_t _position = 0;
    bool _loops;
};

// A long clip: the audio thread unpacks a few pieces ahead.
class UnpackedStream final : public SoundStream {
public:
    UnpackedStream(AudioClip &clip, bool loops, float from) : _work(std::make_shared<Work>(clip, loops, from)) {
        for (int piece = 0; piece < ahead; ++piece)
            order();
    }

    std::vector<short> next() override {
        const std::lock_guard lock(_work->mutex);
        if (_work->pieces.empty())
            return {};
        std::vector<short> piece = std::move(_work->pieces.front());
        _work->pieces.pop_front();
        // Replaces the piece just taken, so that queued and ordered pieces together stay at four,
        // about a second, until the sound is done.
        order();
        return piece;
    }
    bool isAtEnd() const override {
        const std::lock_guard lock(_work->mutex);
        return _work->isDone && _work->pieces.empty();
    }

private:
    static constexpr int ahead = 4;

    struct Work {
        Work(AudioClip &clip, bool loops, float from) : origin(clip.origin()), loops(loops), from(from) {}

        void unpack() {
            if (!file) { // opened here: finding its length reads through the file
                file.emplace(origin);
                file->rewind(from);
            }
            const auto frames = std::size_t(float(file->rate()) * pieceLength);
            std::vector<short> piece = file->read(frames);
            // A loop starts over within the same job. If the piece is still empty, the file has
            // nothing to give, and isDone keeps the voice from waiting forever.
            if (piece.empty() && loops) {
                file->rewind();
                piece = file->read(frames);
            }
            // Locked after the reading, so next() doesn't have to wait while a piece is unpacked.
            const std::lock_guard lock(mutex);
            if (piece.empty())
                isDone = true;
            else
                pieces.push_back(std::move(piece));
        }

        const SoundOrigin origin;
        const bool loops;
        const float from;
        std::optional<SoundFile> file; // for the audio thread
        std::mutex mutex;              // for what follows
        std::deque<std::vector<short>> pieces;
        bool isDone = false;
    };

    void order() {
        // Orders still waiting when the stream is destroyed do nothing, while a job that has begun
        // keeps the work alive until it is through.
        Audio::thread().run([work = std::weak_ptr(_work)] {
            if (const auto wanted = work.lock())
                wanted->unpack();
        });
    }

    std::shared_ptr<Work> _work;
};

} // namespace

std::unique_ptr<SoundStream> SoundStream::of(AudioClip &clip, bool loops, float from) {
    if (clip.isPreloaded())
        return std::make_unique<PreloadedStream>(clip, loops);
    return std::make_unique<UnpackedStream>(clip, loops, from);
}

} // namespace engine
