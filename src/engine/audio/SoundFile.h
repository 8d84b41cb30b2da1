#pragma once

#include <memory>
#include <string>
#include <vector>

struct sf_private_tag;

namespace engine {

// Where a sound comes from: a file, or the bytes of a download.
struct SoundOrigin {
    std::string path;
    std::shared_ptr<const std::string> bytes = {};
};

// An open sound file that is read from its beginning to its end, by one thread at a time. One that can't be read is
// empty.
class SoundFile {
public:
    explicit SoundFile(SoundOrigin origin);
    ~SoundFile();
    SoundFile(const SoundFile &) = delete;
    SoundFile &operator=(const SoundFile &) = delete;

    int rate() const { return _rate; }         // frames a second
    int channels() const { return _channels; } // 1 or 2; 0 when it can't be read
    float length() const { return _rate ? float(double(_frames) / _rate) : 0; }

    // The next frames, each with one sample a channel; fewer at the end.
    std::vector<short> read(std::size_t frames);
    void rewind(float seconds = 0); // to so many after the beginning

private:
    SoundOrigin _origin;
    long _position = 0; // in the bytes
    sf_private_tag *_file = nullptr;
    int _rate = 0;
    int _channels = 0;
    long _frames = 0;
};

} // namespace engine
