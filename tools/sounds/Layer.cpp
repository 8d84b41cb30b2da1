#include "tools/sounds/Layer.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <numeric>
#include <random>
#include <sstream>
#include <stdexcept>

namespace sounds {

namespace {

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

// What a struck body sounds like: its tones, by pitch, loudness and how long each lasts.
struct Partial {
    float pitch, gain, length;
};
const std::map<std::string, std::vector<Partial>> bodies = {
    {"sine", {{1, 1, 1}}},
    {"flute", {{1, 1, 1}, {2, 0.25f, 1}, {3, 0.08f, 1}}},
    {"wood", {{1, 1, 1}, {3.93f, 0.22f, 0.35f}, {9.2f, 0.07f, 0.15f}}},
    {"bell", {{1, 1, 1}, {2, 0.5f, 0.7f}, {2.76f, 0.3f, 0.5f}, {5.4f, 0.16f, 0.3f}, {8.93f, 0.06f, 0.2f}}},
    {"coin", {{1, 1, 1}, {1.48f, 0.7f, 0.8f}, {2.31f, 0.45f, 0.6f}, {3.17f, 0.25f, 0.4f}, {4.4f, 0.12f, 0.3f}}},
};

} // namespace

Layer::Layer(const std::string &line) {
    std::istringstream words(line);
    words >> _instrument;
    if (_instrument != "noise" && _instrument != "string" && !bodies.contains(_instrument))
        throw std::runtime_error("unknown instrument " + _instrument);
    for (std::string word; words >> word;) {
        const std::size_t equals = word.find('=');
        if (equals == std::string::npos)
            throw std::runtime_error("expected name=value instead of " + word);
        set(word.substr(0, equals), word.substr(equals + 1));
    }
}

void Layer::set(const std::string &name, const std::string &value) {
    const std::map<std::string, float *> numbers = {
        {"at", &_start}, {"length", &_length}, {"gain", &_gain},   {"attack", &_attack}, {"width", &_width},
        {"pan", &_pan},  {"wobble", &_wobble}, {"every", &_every}, {"step", &_step},     {"fade", &_fade},
    };
    if (const auto number = numbers.find(name); number != numbers.end())
        *number->second = std::stof(value);
    else if (name == "pitch")
        _pitch = readGlide(value);
    else if (name == "shape" && value == "swell")
        _swells = true;
    else if (name == "seed")
        _seed = unsigned(std::stoul(value));
    else if (name == "times")
        _times = std::stoi(value);
    else
        throw std::runtime_error("unknown setting " + name + "=" + value);
}

Layer::Glide Layer::readGlide(const std::string &text) {
    const std::size_t arrow = text.find('>');
    const float from = readPitch(text.substr(0, arrow));
    return {from, arrow == std::string::npos ? from : readPitch(text.substr(arrow + 1))};
}

// "440", or a note such as "A4" or "Bb3".
float Layer::readPitch(const std::string &text) {
    const std::size_t tone = std::string("C D EF G A B").find(text.empty() ? ' ' : text[0]);
    if (text.empty() || text[0] == ' ' || tone == std::string::npos)
        return std::stof(text);
    const bool isFlat = text.size() > 2 && text[1] == 'b', isSharp = text.size() > 2 && text[1] == '#';
    const int octave = std::stoi(text.substr(isFlat || isSharp ? 2 : 1));
    return 440 * std::exp2(float(int(tone) + isSharp - isFlat - 9) / 12 + float(octave - 4));
}

float Layer::Glide::at(float part) const {
    return from * std::pow(to / from, part);
}

void Layer::addTo(Track &track) const {
    float ratio = 1, gain = _gain;
    for (int i = 0; i < _times; ++i, ratio *= _step, gain *= _fade)
        strike(track, _start + _every * float(i), ratio, gain, _seed + unsigned(i));
}

void Layer::strike(Track &track, float start, float ratio, float gain, unsigned seed) const {
    const std::vector<float> samples = play(ratio, seed);
    const auto first = std::size_t(start * rate) * 2;
    track.resize(std::max(track.size(), first + samples.size() * 2));
    const float angle = (_pan + 1) * std::numbers::pi_v<float> / 4;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        track[first + i * 2] += samples[i] * gain * std::cos(angle);
        track[first + i * 2 + 1] += samples[i] * gain * std::sin(angle);
    }
}

std::vector<float> Layer::play(float ratio, unsigned seed) const {
    if (_instrument == "noise")
        return playNoise(ratio, seed);
    return _instrument == "string" ? playString(ratio, seed) : playPartials(ratio);
}

// A soft beginning, then a fall that is barely heard after the length; or a swell that comes and goes.
float Layer::envelope(float time) const {
    if (_swells)
        return std::pow(std::sin(std::numbers::pi_v<float> * time / _length), 2.0f);
    const float attack = time < _attack ? 0.5f - 0.5f * std::cos(std::numbers::pi_v<float> * time / _attack) : 1;
    const float end = std::min((_length - time) / 0.01f, 1.0f); // no click at the end
    return attack * end * std::exp(-5 * time / _length);
}

std::vector<float> Layer::playPartials(float ratio) const {
    std::vector<float> samples(std::size_t(_length * rate));
    for (const Partial &partial : bodies.at(_instrument)) {
        float turn = 0;
        for (std::size_t i = 0; i < samples.size(); ++i) {
            const float time = float(i) / rate;
            const float wobble = 1 + _wobble * std::sin(fullTurn * 6 * time);
            const float pitch = _pitch.at(time / _length) * ratio * partial.pitch * wobble;
            if (pitch > 16000)
                break;
            turn = std::fmod(turn + pitch / rate, 1.0f);
            const float fall = std::exp(-5 * time / _length * (1 / partial.length - 1));
            samples[i] += std::sin(fullTurn * turn) * partial.gain * fall * envelope(time);
        }
    }
    return samples;
}

// White noise through a band that may move.
std::vector<float> Layer::playNoise(float ratio, unsigned seed) const {
    std::vector<float> samples(std::size_t(_length * rate));
    std::minstd_rand random(seed * 7919);
    float low = 0, band = 0;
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
        samples[i] = band * damping * envelope(time);
    }
    return samples;
}

// A plucked string: a burst of noise that runs round and loses its edge.
std::vector<float> Layer::playString(float ratio, unsigned seed) const {
    std::vector<float> samples(std::size_t(_length * rate));
    const float period = rate / (_pitch.from * ratio) - 0.5f;
    std::vector<float> string(std::size_t(period) + 1);
    std::minstd_rand random(seed * 7919);
    float smooth = 0;
    for (float &point : string)
        point = smooth = 0.5f * smooth + 0.5f * (float(random()) / float(random.max()) * 2 - 1);
    const float middle = std::accumulate(string.begin(), string.end(), 0.0f) / float(string.size());
    for (float &point : string)
        point -= middle; // it swings about its place
    const float rest = period - std::floor(period);
    std::size_t place = 0;
    float before = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const std::size_t next = (place + 1) % string.size();
        const float heard = string[next] * (1 - rest) + string[place] * rest;
        samples[i] = heard * 1.6f * envelope(float(i) / rate);
        string[place] = 0.998f * 0.5f * (heard + before);
        before = heard;
        place = next;
    }
    return samples;
}

} // namespace sounds
