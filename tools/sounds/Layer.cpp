/*
 * Makes one layer of an effect and mixes it into a track, once or several times. The constructor
 * reads all settings and refuses an unknown instrument, so the later steps can rely on the name.
 * From there addTo asks play for each repetition, and play picks one of three ways: summed sine
 * waves for the struck bodies, filtered noise, or a plucked string. All three shape their loudness
 * with the same envelope and return samples for the whole length.
 */
#include "tools/sounds/Layer.h"

#include "tools/sounds/Harmony.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <numeric>
#include <random>
#include <stdexcept>

namespace sounds {

namespace {

// What a struck body sounds like: its tones, by pitch, loudness and how long each lasts.
struct Partial {
    // Pitch is a multiple of the layer's pitch, and length a share of the layer's length.
    float pitch, gain, length;
};
const std::map<std::string, std::vector<Partial>> bodies = {
    {"sine", {{1, 1, 1}}},
    {"flute", {{1, 1, 1}, {2, 0.25f, 1}, {3, 0.08f, 1}}},
    {"wood", {{1, 1, 1}, {3.93f, 0.22f, 0.35f}, {9.2f, 0.07f, 0.15f}}},
    {"drum", {{1, 1, 1}, {1.59f, 0.6f, 0.8f}, {2.14f, 0.35f, 0.6f}, {2.65f, 0.25f, 0.5f}, {2.92f, 0.2f, 0.4f}}},
    {"bell", {{1, 1, 1}, {2, 0.5f, 0.7f}, {2.76f, 0.3f, 0.5f}, {5.4f, 0.16f, 0.3f}, {8.93f, 0.06f, 0.2f}}},
    {"coin", {{1, 1, 1}, {1.48f, 0.7f, 0.8f}, {2.31f, 0.45f, 0.6f}, {3.17f, 0.25f, 0.4f}, {4.4f, 0.12f, 0.3f}}},
};

// "440", or a note such as "A4" or "Bb3".
float readPitch(const std::string &text) {
    const std::optional<int> note = readNote(text);
    return note ? frequencyOf(*note) : readNumber(text);
}

// Whether it swells.
bool readShape(const std::string &text) {
    if (text != "swell" && text != "strike")
        throw std::runtime_error("unknown shape " + text);
    return text == "swell";
}

} // namespace

Layer::Layer(const std::string &instrument, Settings settings)
    : _instrument(instrument),
      _pitch(readGlide(settings.text("pitch", "440"))),
      _start(settings.number("at", 0)),
      _length(settings.number("length", 0.2f)),
      _gain(settings.number("gain", 0.5f)),
      _attack(settings.number("attack", 0.002f)),
      _swells(readShape(settings.text("shape", "strike"))),
      _width(settings.number("width", 1)),
      _pan(settings.number("pan", 0)),
      _wobble(settings.number("wobble", 0)),
      _seed(unsigned(settings.number("seed", 1))),
      _times(int(settings.number("times", 1))),
      _every(settings.number("every", 0.1f)),
      _step(settings.number("step", 1)),
      _fade(settings.number("fade", 1)) {
    // Noise and string have no row in bodies, so they are named here. Any other name that got
    // through would make bodies.at throw in playPartials.
    if (_instrument != "noise" && _instrument != "string" && !bodies.contains(_instrument))
        throw std::runtime_error("unknown instrument " + _instrument);
    settings.finish();
}

Layer::Glide Layer::readGlide(const std::string &text) {
    const std::size_t arrow = text.find('>');
    const float from = readPitch(text.substr(0, arrow));
    // "800>400" glides from 800 to 400; without an arrow both ends are equal and the pitch stays.
    return {from, arrow == std::string::npos ? from : readPitch(text.substr(arrow + 1))};
}

float Layer::Glide::at(float part) const {
    // Moves by equal ratios, which the ear takes for even steps: halfway from 800 to 400 lies 566,
    // not 600. It divides by from, which must not be 0.
    return from * std::pow(to / from, part);
}

void Layer::addTo(Track &track) const {
    float ratio = 1, gain = _gain;
    // With times=3, every=0.1, step=1.5 and fade=0.5, the default gain of 0.5 gives starts 0.1
    // seconds apart, pitches of 1, 1.5 and 2.25 times the first, and gains of 0.5, 0.25 and 0.125.
    // Each repetition has its own seed, so noise and strings don't sound copied.
    for (int i = 0; i < _times; ++i, ratio *= _step, gain *= _fade)
        mixInto(track, play(ratio, _seed + unsigned(i)), _start + _every * float(i), gain, _pan);
}

Samples Layer::play(float ratio, unsigned seed) const {
    if (_instrument == "noise")
        return playNoise(ratio, seed);
    return _instrument == "string" ? playString(ratio, seed) : playPartials(ratio);
}

// A soft beginning, then a fall that is barely heard after the length; or a swell that comes and goes.
float Layer::envelope(float time) const {
    // Loudest at half the length and silent at both ends; the attack plays no part.
    if (_swells)
        return std::pow(std::sin(std::numbers::pi_v<float> * time / _length), 2.0f);
    // An attack of 0 never reaches the division, since no time is below 0.
    const float attack = time < _attack ? 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * time / _attack) : 1;
    const float end = std::min((_length - time) / 0.01f, 1.0f); // no click at the end
    // At the full length, exp(-5) leaves less than 1 percent.
    return attack * end * std::exp(-5 * time / _length);
}

Samples Layer::playPartials(float ratio) const {
    Samples samples(std::size_t(_length * rate));
    for (const Partial &partial : bodies.at(_instrument)) {
        float turn = 0;
        for (std::size_t i = 0; i < samples.size(); ++i) {
            const float time = float(i) / rate;
            const float wobble = 1 + _wobble * std::sin(fullTurn * 6 * time);
            const float pitch = _pitch.at(time / _length) * ratio * partial.pitch * wobble;
            // Ends this partial for the rest of the layer, even if a glide would bring it down
            // again.
            if (pitch > 16000)
                break;
            turn = std::fmod(turn + pitch / rate, 1.0f);
            // The envelope already falls by exp(-5 * time / _length), so this adds only what a
            // shorter partial lacks: a length of 0.5 doubles the exponent, and 1 adds nothing.
            const float fall = std::exp(-5 * time / _length * (1 / partial.length - 1));
            samples[i] += std::sin(fullTurn * turn) * partial.gain * fall * envelope(time);
        }
    }
    return samples;
}

// White noise through a band that may move.
Samples Layer::playNoise(float ratio, unsigned seed) const {
    Samples samples(std::size_t(_length * rate));
    std::minstd_rand random(seed * 7919);
    float low = 0, band = 0;
    // The width is in octaves: 1 gives 1.41 - 0.71 = 0.71. The limits keep the filter from ringing
    // on or going dull.
    const float damping = std::clamp(std::exp2(_width / 2) - std::exp2(-_width / 2), 0.1f, 1.8f);
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / rate;
        const float centre = std::min(_pitch.at(time / _length) * ratio, 9000.0f);
        const float speed = 2 * std::sin(std::numbers::pi_v<float> * centre / (rate * 2));
        const float noise = float(random()) / float(random.max()) * 2 - 1;
        for (int half = 0; half < 2; ++half) { // twice a sample: steady up to the highest bands
            low += speed * band;
            band += speed * (noise - low - damping * band);
        }
        // At its centre the band is louder by 1 / damping, so this keeps narrow and wide bands
        // about equally loud.
        samples[i] = band * damping * envelope(time);
    }
    return samples;
}

// A plucked string: a burst of noise that runs round and loses its edge.
Samples Layer::playString(float ratio, unsigned seed) const {
    Samples samples(std::size_t(_length * rate));
    // The length of one round in samples. The averaging below delays the wave by half a sample,
    // which is taken off here to keep the pitch true. Only the start of a glide counts for a
    // string.
    const float period = rate / (_pitch.from * ratio) - 0.5f;
    Samples string(std::size_t(period) + 1);
    std::minstd_rand random(seed * 7919);
    float smooth = 0;
    for (float &point : string)
        point = smooth = 0.5f * smooth + 0.5f * (float(random()) / float(random.max()) * 2 - 1);
    // The averaging hardly weakens a constant offset, so it would stay in the sound for long.
    const float middle = std::accumulate(string.begin(), string.end(), 0.0f) / float(string.size());
    for (float &point : string)
        point -= middle; // it swings about its place
    const float rest = period - std::floor(period);
    std::size_t place = 0;
    float before = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const std::size_t next = (place + 1) % string.size();
        // Reads between two neighbours, as a period is rarely a whole number: for 100.3 there are
        // 101 points, and this takes 0.7 of the value from 100 samples ago and 0.3 of that from
        // 101. It has to come before string[place] is overwritten.
        const float heard = string[next] * (1 - rest) + string[place] * rest;
        samples[i] = heard * 1.6f * envelope(float(i) / rate);
        // The mean of two neighbours weakens high tones more than low ones in each round, and
        // 0.998 lets the low ones fade too.
        string[place] = 0.998f * 0.5f * (heard + before);
        before = heard;
        place = next;
    }
    return samples;
}

} // namespace sounds
