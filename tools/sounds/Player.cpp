/*
 * Turns the words of one player's line into sound. For each stroke, play asks notesOf for the
 * notes and soundOf for their samples, then mixes them into _played with small random shifts in
 * time and loudness. A drum skips both steps, so its sound must be in _drum before the first
 * stroke. mixDown sets the level at the end and empties the player.
 */
#include "tools/sounds/Player.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace sounds {

namespace {

constexpr float strumGap = 0.011f; // from one string to the next, in seconds
constexpr float mostLate = 0.008f;

int readLowest(const std::string &text) {
    if (const std::optional<int> note = readNote(text))
        return *note;
    throw std::runtime_error("expected a note instead of " + text);
}

} // namespace

Player::Player(const Instrument *instrument, Settings &settings, unsigned seed)
    : _instrument(instrument),
      _level(settings.number("level", 0)),
      _pan(instrument ? settings.number("pan", 0) : 0),
      _lowest(readLowest(settings.text("from", "C3"))),
      _letsRing(settings.text("ring", "no") == "yes"),
      _random(seed * 7919) {}

void Player::addToDrum(const Track &sound) {
    mixInto(_drum, sound, 0, 1);
}

float Player::chance(float spread) {
    return spread * float(_random()) / float(_random.max());
}

std::vector<int> Player::notesOf(const std::string &word, const Chord &chord, const Chord &next) const {
    // Cuts at the first plus and leaves further ones to the call on the rest. The left side goes
    // in front, so 1+3+5 comes out in that order, which is the order in which play strums.
    if (const std::size_t plus = word.find('+'); plus != std::string::npos) {
        std::vector<int> notes = notesOf(word.substr(plus + 1), chord, next);
        for (const int note : notesOf(word.substr(0, plus), chord, next))
            notes.insert(notes.begin(), note);
        return notes;
    }
    if (word == "v")
        return chord.grip(_lowest, 5);
    if (word == "^") {
        const std::vector<int> grip = chord.grip(_lowest, 5);
        // The last three notes of the grip, last one first. The grip must hold at least three.
        return {grip.rbegin(), grip.rbegin() + 3};
    }
    if (word == ">")
        return {next.tone(1, _lowest) - 1};
    if (word == "5,")
        return {chord.tone(5, _lowest) - 12};
    if (const std::optional<int> note = readNote(word))
        return {*note};
    if (word.empty() || word.size() > 2 || word.find_first_not_of("0123456789") != std::string::npos)
        throw std::runtime_error("expected a note instead of " + word);
    return {chord.tone(std::stoi(word), _lowest)};
}

void Player::check(const std::string &word) const {
    if (_instrument)
        notesOf(word.substr(word.starts_with('~')), Chord("C"), Chord("C"));
    else if (word != "x" && word != "X")
        throw std::runtime_error("a drum plays x and X, not " + word);
}

const Samples &Player::soundOf(int note, float seconds, bool slides) {
    // The rounded length is both the key and what is rendered, so 0.498 s and 0.503 s share one
    // sound of 0.50 s, whichever is asked for first.
    const int hundredths = int(std::lround(seconds * 100));
    Samples &sound = _sounds[{note, hundredths, slides}];
    if (sound.empty())
        sound = _instrument->play(frequencyOf(note), float(hundredths) / 100, slides);
    return sound;
}

void Player::play(const Stroke &stroke) {
    double start = stroke.start + chance(mostLate);
    float gain = 1 - chance(0.18f);
    if (!_instrument)
        return mixInto(_played, _drum, start, stroke.word == "X" ? gain : gain / 2);

    gain *= stroke.isOnBeat ? 1 : 0.8f;
    const bool slides = stroke.word.starts_with('~');
    // What is blown or bowed ends a little early: its release then leads into the next note.
    const float held = _instrument->ring > 0 ? stroke.length : std::max(stroke.length - 0.04f, 0.03f);
    const float seconds = _letsRing ? std::max(held, stroke.untilNextChord) : held;
    for (const int note : notesOf(stroke.word.substr(slides), *stroke.chord, *stroke.nextChord)) {
        mixInto(_played, soundOf(note, seconds, slides), start, gain, _pan);
        // The third note of a chord thus starts 22 ms after the first.
        start += strumGap;
    }
}

void Player::mixDown(Track &band) {
    constexpr float reference = -20;
    // Measured over all that he played: at -26 with a level of 3, he is raised by 9 decibels to
    // -17.
    if (!_played.empty())
        mixInto(band, _played, 0, gainOf(reference + _level - overallLoudness(_played)));
    _played = Track();
    _sounds.clear();
}

} // namespace sounds
