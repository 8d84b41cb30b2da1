/*
 * Plays single notes of the instruments in the table by adding up sine waves. First overtonesOf
 * works out how loud each overtone starts and how fast it fades. Then play goes through the
 * samples, bends the pitch, sums the overtones, adds noise and shapes the whole with loudnessOf.
 * Ringing instruments fade through their overtones, held ones through loudnessOf alone.
 */
#include "tools/sounds/Instrument.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <random>
#include <stdexcept>
#include <utility>

namespace sounds {

namespace {

// clang-format off
const std::map<std::string, Instrument> instruments = {
    {"guitar",    {.dullness = 1.15f, .highest = 3800, .pluck = 0.17f, .body = 220, .ring = 0.9f, .release = 0.12f,
                   .breath = 0.05f}},
    {"banjo",     {.dullness = 0.7f, .highest = 4800, .pluck = 0.11f, .body = 900, .attack = 0.0015f, .ring = 0.3f,
                   .breath = 0.1f}},
    {"bass",      {.dullness = 1.1f, .highest = 750, .pluck = 0.22f, .body = 180, .attack = 0.008f, .ring = 0.7f,
                   .release = 0.07f}},
    {"steel",     {.dullness = 1.4f, .highest = 2600, .pluck = 0.21f, .body = 800, .attack = 0.07f, .ring = 2.6f,
                   .release = 0.3f, .vibrato = 0.1f}},
    {"chimes",    {.dullness = 2.6f, .highest = 5000, .evens = 0.7f, .ring = 0.8f, .release = 0.6f}},
    {"whistle",   {.dullness = 5, .attack = 0.05f, .release = 0.09f, .vibrato = 0.24f, .scoop = 0.5f, .breath = 0.05f}},
    {"harmonica", {.dullness = 1.2f, .highest = 3200, .evens = 0.55f, .body = 1400, .attack = 0.045f, .vibrato = 0.09f,
                   .scoop = 0.3f, .breath = 0.04f}},
    {"fiddle",    {.dullness = 1.15f, .highest = 3600, .body = 2300, .attack = 0.03f, .release = 0.06f,
                   .vibrato = 0.2f, .scoop = 0.15f, .breath = 0.05f}},
};
// clang-format on

// The pitch bends so slowly that it is found only once for so many samples.
constexpr std::size_t stride = 32;

struct Overtone {
    float gain;
    float keeps; // of its gain, from one sample to the next
};

std::vector<Overtone> overtonesOf(const Instrument &instrument, float frequency) {
    std::vector<Overtone> overtones;
    // At most 32 overtones, all below twice the highest and below 15000 Hz: a tone of 440 Hz with
    // highest at 5000 gets 22.
    for (float number = 1; number <= 32 && number * frequency < std::min(instrument.highest * 2, 15000.0f); ++number) {
        const float pitch = number * frequency;
        float gain = std::pow(number, -instrument.dullness) / (1 + std::pow(pitch / instrument.highest, 4.0f));
        // An overtone that has a resting point where the string is plucked stays silent: at 0.5
        // these are all the even ones. The gain can turn negative.
        if (instrument.pluck > 0)
            gain *= std::sin(number * instrument.pluck * fullTurn / 2);
        if (int(number) % 2 == 0)
            gain *= instrument.evens;
        // Doubles an overtone right at the body's frequency; an octave away only 5 percent are
        // added.
        if (instrument.body > 0)
            gain *= 1 + std::exp(-3 * std::pow(std::log2(pitch / instrument.body), 2.0f));
        // The higher, the sooner it is gone.
        const float loss = instrument.ring > 0 ? (0.7f + 0.15f * number + pitch / 900) / instrument.ring : 0;
        overtones.push_back({gain, std::exp(-loss / rate)});
    }
    return overtones;
}

float smoothStep(float part) {
    part = std::clamp(part, 0.0f, 1.0f);
    return part * part * (3 - 2 * part);
}

// In semitones.
float bendOf(const Instrument &instrument, float time, bool slides) {
    // A slide starts two semitones below and arrives after 0.16 seconds. It takes the place of the
    // scoop.
    const float below = slides ? 2 * (1 - smoothStep(time / 0.16f)) : instrument.scoop * std::exp(-time / 0.03f);
    return instrument.vibrato * smoothStep((time - 0.15f) / 0.4f) * std::sin(fullTurn * 5.4f * time) - below;
}

float loudnessOf(const Instrument &instrument, float time, float seconds) {
    // Rises over the attack and falls once the held seconds are over. Both times are divisors, so
    // an attack of 0 would make the first sample 0 / 0.
    const float course = smoothStep(time / instrument.attack) * (1 - smoothStep((time - seconds) / instrument.release));
    if (instrument.ring > 0)
        return course;
    // Breath swells, tires on a long note, and trembles with the pitch.
    const float tremble = 0.1f * smoothStep((time - 0.2f) / 0.4f) * std::sin(fullTurn * 5.4f * time + 1);
    return course * (0.8f + 0.2f * smoothStep(time / 0.25f) + tremble) * std::exp(-time / 3);
}

} // namespace

const Instrument &Instrument::named(const std::string &name) {
    if (!instruments.contains(name))
        throw std::runtime_error("unknown instrument " + name);
    return instruments.at(name);
}

Samples Instrument::play(float frequency, float seconds, bool slides) const {
    // The release comes on top of the held time, so the result is longer than seconds.
    Samples samples(std::size_t((seconds + release) * rate));
    std::vector<Overtone> overtones = overtonesOf(*this, frequency);
    // Seeded by the pitch, so the same note has the same noise in every run.
    std::minstd_rand random(unsigned(frequency * 100));
    float turn = 0, speed = 0, noise = 0;
    for (std::size_t i = 0; i < samples.size(); ++i) {
        const float time = float(i) / rate;
        if (i % stride == 0) {
            speed = frequency * std::exp2(bendOf(*this, time, slides) / 12) / rate;
            // Drops overtones only from the end, since the loop below needs an unbroken row; a
            // faint one in the middle stays. The gain may be negative, hence std::abs.
            while (overtones.size() > 1 && std::abs(overtones.back().gain) < 0.0005f)
                overtones.pop_back();
        }
        // Adds up the phase instead of computing it from the time, so a bend makes no jump. It is
        // kept below 1, where a float is precise.
        turn += speed - std::floor(turn + speed);
        // Each overtone's sine follows from those of the two below it.
        const float twiceCosine = 2 * std::cos(fullTurn * turn);
        float sine = std::sin(fullTurn * turn), below = 0, tone = 0;
        for (Overtone &overtone : overtones) {
            tone += sine * (overtone.gain *= overtone.keeps);
            // sin((n + 1)x) = 2 cos(x) sin(nx) - sin((n - 1)x), starting from sin(0) = 0. One sine
            // and one cosine a sample thus serve all overtones.
            below = std::exchange(sine, twiceCosine * sine - below);
        }
        // Moves a fifth of the way to each new random value, which takes the sharpness off the
        // noise.
        noise += 0.2f * (float(random()) / float(random.max()) * 2 - 1 - noise);
        // For a ringing instrument, a pick's noise that is gone after 12 milliseconds; for a held
        // one, noise that swings with the pitch.
        const float hiss = ring > 0 ? 8 * std::max(1 - time / 0.012f, 0.0f) : twiceCosine / 2;
        samples[i] = (tone + breath * hiss * noise) * loudnessOf(*this, time, seconds);
    }
    return samples;
}

} // namespace sounds
