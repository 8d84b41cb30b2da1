/*
 * Reads sounds through libsndfile as 16-bit samples, from disk or from bytes in memory. The
 * constructor opens the origin and takes its rate, channels and frame count; read() then moves
 * forward through it, and rewind() sets the place. A sound that is refused keeps its zeros, and
 * the zero in _channels makes the other two do nothing.
 */
#include "engine/audio/SoundFile.h"

#include <cstdio>
#include <cstring>
#include <sndfile.h>

namespace engine {

// Memory is made ready by the rate that a file states, and a forged one may state any.
constexpr int highestRate = 192'000;

SoundFile::SoundFile(SoundOrigin origin) : _origin(std::move(origin)) {
    SF_INFO info = {};
    if (_origin.bytes) {
        static SF_VIRTUAL_IO memory{
            [](void *self) { return sf_count_t(static_cast<SoundFile *>(self)->_origin.bytes->size()); },
            [](sf_count_t offset, int from, void *data) {
                auto &self = *static_cast<SoundFile *>(data);
                const long size = long(self._origin.bytes->size());
                // The result is held within the bytes: with 100 of them, -10 from the end gives
                // 90, and 20 further from there gives 100.
                const long start = from == SEEK_CUR ? self._position : from == SEEK_END ? size : 0;
                return sf_count_t(self._position = std::clamp(start + long(offset), 0L, size));
            },
            [](void *out, sf_count_t count, void *data) {
                auto &self = *static_cast<SoundFile *>(data);
                // Cut to what is left, or the copy would run past the bytes.
                count = std::min(count, sf_count_t(self._origin.bytes->size()) - self._position);
                std::memcpy(out, self._origin.bytes->data() + self._position, std::size_t(count));
                self._position += count;
                return count;
            },
            nullptr,
            [](void *data) { return sf_count_t(static_cast<SoundFile *>(data)->_position); },
        };
        // The callbacks get this pointer back for as long as the file is open, so the object must
        // stay at its address; the deleted copy operations see to that.
        _file = sf_open_virtual(&memory, SFM_READ, &info, this);
    } else {
        _file = sf_open(_origin.path.c_str(), SFM_READ, &info);
    }
    if (!_file || info.channels > 2 || info.samplerate > highestRate || info.frames < 0)
        return;
    _rate = info.samplerate;
    _channels = info.channels;
    _frames = info.frames;
    // Loud passages of a compressed sound may go beyond what 16 bits hold.
    sf_command(_file, SFC_SET_CLIPPING, nullptr, SF_TRUE);
}

SoundFile::~SoundFile() {
    sf_close(_file);
}

std::vector<short> SoundFile::read(std::size_t frames) {
    // 100 frames of stereo need 200 shorts. The vector is cut afterwards to what was really read,
    // and a negative count is taken as none.
    std::vector<short> samples(frames * std::size_t(_channels));
    const sf_count_t count = _channels ? sf_readf_short(_file, samples.data(), sf_count_t(frames)) : 0;
    samples.resize(std::size_t(std::max<sf_count_t>(count, 0) * _channels));
    return samples;
}

void SoundFile::rewind(float seconds) {
    // A place beyond the end becomes the end, where read() gives nothing.
    if (_channels)
        sf_seek(_file, std::min(sf_count_t(seconds * float(_rate)), sf_count_t(_frames)), SEEK_SET);
}

} // namespace engine
