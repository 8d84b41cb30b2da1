#pragma once

#include "tools/sounds/Settings.h"
#include "tools/sounds/Track.h"

namespace sounds {

// One line of an effect's recipe, or of a drum: an instrument that is struck once or several times.
class Layer {
public:
    // Throws std::runtime_error with what is wrong.
    Layer(const std::string &instrument, Settings settings);

    void addTo(Track &track) const;

private:
    // A value that may glide while the sound lasts.
    struct Glide {
        float from = 0, to = 0;
        float at(float part) const; // 0 to 1
    };

    static Glide readGlide(const std::string &text);

    Samples play(float ratio, unsigned seed) const;
    Samples playPartials(float ratio) const;
    Samples playNoise(float ratio, unsigned seed) const;
    Samples playString(float ratio, unsigned seed) const;
    float envelope(float time) const;

    std::string _instrument;
    Glide _pitch;
    float _start;
    float _length;
    float _gain;
    float _attack;
    bool _swells;
    float _width;  // of a noise's band, in octaves
    float _pan;    // -1 left, 1 right
    float _wobble; // in parts of the pitch, six times a second
    unsigned _seed;
    int _times;
    float _every;
    float _step; // the pitch from one strike to the next
    float _fade; // the gain from one strike to the next
};

} // namespace sounds
