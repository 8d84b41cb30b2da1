#pragma once

#include <optional>
#include <string>
#include <vector>

// Notes are counted in semitones, with 60 for the middle C.
namespace sounds {

// Such as "A4", "Bb3" or "F#5"; nothing for any other text.
std::optional<int> readNote(const std::string &text);
float frequencyOf(int note);

// A chord by its usual name: "G", "Em", "B7", "Am7", "Dmaj7", "C6" or "Asus". Players take its tones from the lowest
// note that they have.
class Chord {
public:
    // Throws std::runtime_error for any other name.
    explicit Chord(const std::string &name);

    // 1 is the root, 3 and 5 are what the chord has there, 7 its fourth tone or else the octave; from 8 on the same an
    // octave higher. Throws std::runtime_error for a number that is no tone of chords.
    int tone(int number, int lowest) const;
    // So many of its tones, close together and rising.
    std::vector<int> grip(int lowest, std::size_t count) const;

private:
    int _root = 0;           // above C
    std::vector<int> _steps; // above the root
};

} // namespace sounds
