#pragma once

#include "tools/sounds/Harmony.h"
#include "tools/sounds/Instrument.h"
#include "tools/sounds/Settings.h"

#include <map>
#include <random>
#include <tuple>

namespace sounds {

// One word of a player's line, at its place in the piece.
struct Stroke {
    std::string word;
    double start = 0; // in seconds
    float length = 0;
    float untilNextChord = 0;
    bool isOnBeat = false;
    const Chord *chord = nullptr;
    const Chord *nextChord = nullptr;
};

// One of the band, with an instrument or a drum. He is never quite on time, nor twice equally loud.
class Player {
public:
    // Without an instrument he plays a drum. Takes his own settings, and leaves those of the drum's sound.
    Player(const Instrument *instrument, Settings &settings, unsigned seed);

    // Adds to what one beat of the drum sounds like.
    void addToDrum(const Track &sound);

    // Throws std::runtime_error for a word that he can't play.
    void check(const std::string &word) const;
    void play(const Stroke &stroke);
    // Hands over all that he has played, as loud as his level says.
    void mixDown(Track &band);

private:
    std::vector<int> notesOf(const std::string &word, const Chord &chord, const Chord &next) const;
    const Samples &soundOf(int note, float seconds, bool slides);
    float chance(float spread);

    const Instrument *_instrument;
    float _level; // in decibels, against the others
    float _pan;
    int _lowest;    // of the notes that he takes from chords
    bool _letsRing; // until the chord changes
    Track _drum;

    Track _played;
    std::map<std::tuple<int, int, bool>, Samples> _sounds; // by note, hundredths of a second and slide
    std::minstd_rand _random;
};

} // namespace sounds
