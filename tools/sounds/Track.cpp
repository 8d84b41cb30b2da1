/*
 * Mixes sounds into stereo tracks, gives them a room and measures their loudness. Times are cut to
 * whole frames and then doubled, so left samples stay at even indices. For loudness, powers
 * filters each side and returns the means of overlapping stretches; loudestMoment takes the
 * highest, while overallLoudness averages those that are loud enough to count.
 */
#include "tools/sounds/Track.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

namespace sounds {

namespace {

// A filter of the second order.
struct Filter {
    std::array<double, 3> forward;
    std::array<double, 2> back;
    double next = 0, later = 0;

    // The state carries over from sample to sample, so each side of a track needs a filter of its
    // own.
    double operator()(double in) {
        const double out = forward[0] * in + next;
        next = forward[1] * in - back[0] * out + later;
        later = forward[2] * in - back[1] * out;
        return out;
    }
};

// The mean power of each stretch of so many fiftieths of a second, as the ear weighs it: less of the depths, and more
// of the heights.
std::vector<double> powers(const Track &track, std::size_t fiftieths) {
    constexpr std::size_t frames = rate / 50;
    constexpr double hum = 1e-9; // numbers that die away to almost nothing are slow to reckon with
    // The extra places leave at least one full stretch even for an empty track, so loudestMoment
    // has a maximum to take.
    std::vector<double> sums(track.size() / 2 / frames + fiftieths);
    const Filter moreHeights{{1.530841, -2.650980, 1.169079}, {-1.663655, 0.712595}};
    const Filter lessDepths{{1, -2, 1}, {-1.989170, 0.989199}};
    Filter leftHeights = moreHeights, leftDepths = lessDepths, rightHeights = moreHeights, rightDepths = lessDepths;
    for (std::size_t i = 0; i < track.size(); i += 2) {
        // It changes sign with every frame, since lessDepths would remove a constant.
        const double faint = i & 2 ? hum : -hum;
        const double left = leftDepths(leftHeights(track[i] + faint));
        const double right = rightDepths(rightHeights(track[i + 1] + faint));
        sums[i / 2 / frames] += left * left + right * right;
    }
    std::vector<double> means;
    for (auto first = sums.begin(); sums.end() - first >= long(fiftieths); ++first)
        means.push_back(std::accumulate(first, first + long(fiftieths), 0.0) / double(frames * fiftieths));
    return means;
}

double meanAbove(const std::vector<double> &powers, double least) {
    double sum = 0, count = 0;
    for (const double power : powers)
        if (power > least)
            sum += power, ++count;
    return count > 0 ? sum / count : 0;
}

float loudnessOf(double power) {
    return float(10 * std::log10(std::max(power, 1e-12)) - 0.691);
}

} // namespace

void mixInto(Track &track, const Samples &samples, double start, float gain, float pan) {
    const auto first = std::size_t(start * rate) * 2;
    track.resize(std::max(track.size(), first + samples.size() * 2));
    // From 0 at the left to a quarter turn at the right. In the middle both sides get about 0.71
    // of the gain, so the power is the same wherever the sound stands.
    const float angle = (pan + 1) * fullTurn / 8;
    const float left = gain * std::cos(angle), right = gain * std::sin(angle);
    for (std::size_t i = 0; i < samples.size(); ++i) {
        track[first + i * 2] += samples[i] * left;
        track[first + i * 2 + 1] += samples[i] * right;
    }
}

void mixInto(Track &track, const Track &other, double start, float gain) {
    const auto first = std::size_t(start * rate) * 2;
    track.resize(std::max(track.size(), first + other.size()));
    for (std::size_t i = 0; i < other.size(); ++i)
        track[first + i] += other[i] * gain;
}

// Eight walls at uneven distances. Each hears all the others, and answers softer and duller.
void addRoom(Track &track, float amount, float seconds) {
    if (amount <= 0)
        return;
    struct Wall {
        Samples way;
        std::size_t place = 0;
        float keeps = 0, dull = 0;
    };
    std::vector<Wall> walls;
    // Each trip costs its share of 60 decibels: with 1.5 seconds, a way of 2213 samples loses 60 *
    // 2213 / 66150, about 2 decibels, which is a factor of 0.79.
    for (const int distance : {887, 1153, 1423, 1699, 1877, 2213, 2647, 3089})
        walls.push_back({Samples(std::size_t(distance)), 0, gainOf(-60 * float(distance) / (seconds * rate))});
    track.resize(track.size() + std::size_t(seconds * rate) * 2);
    for (std::size_t i = 0; i < track.size(); i += 2) {
        // Copied, because the loop over the walls changes the track while later walls still need
        // the dry sound.
        const float direct[] = {track[i], track[i + 1]};
        float all = 0;
        // The sum must be complete before a wall is written to. Taking a quarter of it from each
        // of the eight answers mixes them without changing their total power, so the echo fades
        // only through keeps and dull.
        for (Wall &wall : walls)
            all += wall.dull += 0.6f * (wall.way[wall.place] * wall.keeps - wall.dull);
        for (std::size_t index = 0; index < walls.size(); ++index) {
            Wall &wall = walls[index];
            track[i + index % 2] += wall.dull * amount * (index & 2 ? -0.3f : 0.3f);
            wall.way[wall.place] = direct[index / 4] * (index % 3 ? 1.0f : -1.0f) + wall.dull - all / 4 + 1e-12f;
            if (++wall.place == wall.way.size())
                wall.place = 0;
        }
    }
}

Track onPhone(const Track &track) {
    const Filter noDepths{{0.960502, -1.921004, 0.960502}, {-1.919443, 0.922564}}; // from 400 Hz down
    Filter sides[] = {noDepths, noDepths};
    Track heard(track.size());
    for (std::size_t i = 0; i < track.size(); ++i)
        heard[i] = float(sides[i % 2](track[i]));
    return heard;
}

float peakOf(const Track &track) {
    float peak = 0;
    for (const float sample : track)
        peak = std::max(peak, std::abs(sample));
    return peak;
}

float loudestMoment(const Track &track) {
    return loudnessOf(std::ranges::max(powers(track, 10)));
}

float overallLoudness(const Track &track) {
    const std::vector<double> all = powers(track, 20);
    constexpr double silence = 1e-7;
    // The inner mean leaves out silence. The outer one leaves out what is 10 decibels or more
    // below that mean, so quiet stretches don't pull the result down.
    return loudnessOf(meanAbove(all, meanAbove(all, silence) / 10));
}

float gainOf(float decibels) {
    return std::pow(10.0f, decibels / 20);
}

} // namespace sounds
