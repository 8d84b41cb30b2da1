/*
 * Turns the names of notes and chords into numbers of semitones, and those into frequencies. Both
 * kinds of name go through takeLetter, which cuts off the root and leaves the octave or the kind
 * of chord to be read.
 */
#include "tools/sounds/Harmony.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <stdexcept>

namespace sounds {

namespace {

const std::map<std::string, std::vector<int>> chordKinds = {
    {"", {0, 4, 7}},         {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
    {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}}, {"sus", {0, 5, 7}},
};

// Takes the letter, and its sharp or flat, off the text. Semitones above C.
std::optional<int> takeLetter(std::string &text) {
    // The place in the string is the number of semitones, with a space for each black key: D is 2,
    // F is 5.
    const std::size_t place = std::string("C D EF G A B").find(text.empty() || text[0] == ' ' ? '?' : text[0]);
    if (place == std::string::npos)
        return std::nullopt;
    const int shift = (text[1] == '#') - (text[1] == 'b');
    text.erase(0, shift ? 2 : 1);
    return int(place) + shift;
}

int withinOctave(int semitones) {
    // The remainder of a negative number is negative in C++, hence the second step: -33 gives -9,
    // then 3.
    return (semitones % 12 + 12) % 12;
}

} // namespace

std::optional<int> readNote(const std::string &text) {
    std::string octave = text;
    const std::optional<int> letter = takeLetter(octave);
    if (!letter || octave.size() != 1 || octave[0] < '0' || octave[0] > '9')
        return std::nullopt;
    // A4 gives 9 + 5 * 12 = 69, which frequencyOf turns into 440.
    return *letter + (octave[0] - '0' + 1) * 12;
}

float frequencyOf(int note) {
    return 440 * std::exp2(float(note - 69) / 12);
}

Chord::Chord(const std::string &name) {
    std::string kind = name;
    const std::optional<int> root = takeLetter(kind);
    if (!root || !chordKinds.contains(kind))
        throw std::runtime_error("unknown chord " + name);
    _root = *root;
    _steps = chordKinds.at(kind);
}

int Chord::tone(int number, int lowest) const {
    if (number > 7)
        return tone(number - 7, lowest) + 12;
    if (number < 1 || number % 2 == 0)
        throw std::runtime_error("the tones of a chord are 1, 3, 5, 7, 8, 10, 12, 14 and 15");
    const auto index = std::size_t(number / 2);
    // For G from 40 on, the root is 43 and tone 5 is 50. A chord of three tones has no index 3, so
    // its 7 is the octave, 55.
    return lowest + withinOctave(_root - lowest) + (index < _steps.size() ? _steps[index] : 12);
}

std::vector<int> Chord::grip(int lowest, std::size_t count) const {
    std::vector<int> notes;
    for (int note = lowest; notes.size() < count; ++note)
        if (std::ranges::count(_steps, withinOctave(note - _root)) > 0)
            notes.push_back(note);
    return notes;
}

} // namespace sounds
