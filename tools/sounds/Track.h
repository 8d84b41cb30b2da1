#pragma once

#include <numbers>
#include <vector>

namespace sounds {

constexpr int rate = 44100;
constexpr float fullTurn = 2 * std::numbers::pi_v<float>;

// One channel.
using Samples = std::vector<float>;
// Left and right samples by turns.
using Track = std::vector<float>;

// Adds the samples from that second on, between -1, left, and 1, right. The track grows as needed.
void mixInto(Track &track, const Samples &samples, double start, float gain, float pan);
// The same for a whole track, whose sides stay as they are.
void mixInto(Track &track, const Track &other, double start, float gain);

// Adds the answer of walls, which dies away within so many seconds.
void addRoom(Track &track, float amount, float seconds);

// What is left of it on a phone's speaker, which has no depths.
Track onPhone(const Track &track);

float peakOf(const Track &track);

// How loud a listener finds it, in decibels below full scale (LUFS). A short sound is judged by its loudest fifth of a
// second, music by all of it but its pauses.
float loudestMoment(const Track &track);
float overallLoudness(const Track &track);
float gainOf(float decibels);

} // namespace sounds
