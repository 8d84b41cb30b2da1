#pragma once

#include "tools/sounds/Track.h"

#include <string>

namespace sounds {

// What a note of music sounds like: a row of overtones that die away, as those of a string do, or are held by breath or
// bow. A new instrument is a row of the table in Instrument.cpp.
struct Instrument {
    // Throws std::runtime_error when there is none.
    static const Instrument &named(const std::string &name);

    // Held for so many seconds and then let go. It may slide up into its pitch.
    Samples play(float frequency, float seconds, bool slides) const;

    // --- The overtones ---
    float dullness = 1;   // the one of number n has 1/n to this power
    float highest = 5000; // they fade out above this frequency
    float pluck = 0;      // where along a string it is plucked, from 0 to 0.5; 0 for what isn't one
    float evens = 1;      // the share that the even ones keep
    float body = 0;       // the frequency at which the instrument rings along; 0 for none

    // --- The course of a note, in seconds ---
    float attack = 0.003f;
    float ring = 0; // until the lowest tone has lost two thirds; 0 when it is held
    float release = 0.08f;

    // --- Life ---
    float vibrato = 0; // in semitones; it sets in on long notes
    float scoop = 0;   // semitones from below at which every note begins
    float breath = 0;  // the noise of breath or bow, or that of the pick
};

} // namespace sounds
