#pragma once

#include <string>
#include <vector>

namespace sounds {

constexpr int rate = 44100;

// Left and right samples by turns.
using Track = std::vector<float>;

// One line of a recipe: an instrument that is struck once or several times.
class Layer {
public:
    // Throws std::runtime_error with what is wrong.
    explicit Layer(const std::string &line);

    void addTo(Track &track) const;

private:
    // A value that may glide while the sound lasts.
    struct Glide {
        float from = 0, to = 0;
        float at(float part) const; // 0 to 1
    };

    static Glide readGlide(const std::string &text);
    static float readPitch(const std::string &text);
    void set(const std::string &name, const std::string &value);

    void strike(Track &track, float start, float ratio, float gain, unsigned seed) const;
    std::vector<float> play(float ratio, unsigned seed) const;
    std::vector<float> playPartials(float ratio) const;
    std::vector<float> playNoise(float ratio, unsigned seed) const;
    std::vector<float> playString(float ratio, unsigned seed) const;
    float envelope(float time) const;

    std::string _instrument;
    Glide _pitch{440, 440};
    float _start = 0;
    float _length = 0.2f;
    float _gain = 0.5f;
    float _attack = 0.002f;
    bool _swells = false;
    float _width = 1;  // of a noise's band, in octaves
    float _pan = 0;    // -1 left, 1 right
    float _wobble = 0; // in parts of the pitch, six times a second
    unsigned _seed = 1;
    int _times = 1;
    float _every = 0.1f;
    float _step = 1; // the pitch from one strike to the next
    float _fade = 1; // the gain from one strike to the next
};

} // namespace sounds
