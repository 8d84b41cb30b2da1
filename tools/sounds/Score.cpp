/*
 * Reads a score line by line and renders it as a loop. Names and words are checked as they are
 * read, so players and a part's chords must come before the lines that use them. To play, lineOf
 * lays the parts end to end, strokesOf gives the words their times, and one player after another
 * mixes down into a common track. Room, wrapping and final loudness follow in that order.
 */
#include "tools/sounds/Score.h"

#include "tools/sounds/Layer.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace sounds {

namespace {

const std::string chords = "chords", hold = "-", rest = ".";

double placeOf(std::size_t bar, std::size_t word, std::size_t words) {
    return double(bar) + double(word) / double(words);
}

} // namespace

Score::Score(const std::string &line) {
    Settings settings(line);
    _tempo = settings.number("tempo", 0);
    _beats = settings.number("beats", 4);
    _swing = settings.number("swing", 0);
    _room = settings.number("room", 0.4f);
    settings.finish();
    if (_tempo < 20 || _beats < 1 || _swing < 0 || _swing > 0.25)
        throw std::runtime_error("the tempo is 20 or more, the beats 1 or more, the swing from 0 to 0.25");
}

void Score::read(const std::string &line) {
    std::string words = line;
    const std::string first = takeWord(words);
    if (first == "player")
        addPlayer(words);
    else if (first == "drum")
        addDrum(words);
    else if (first == "part")
        beginPart(words);
    else if (first == "play")
        addToForm(words);
    else
        addBars(first, words);
}

void Score::addPlayer(std::string words) {
    const std::string name = takeWord(words);
    const Instrument &instrument = Instrument::named(takeWord(words));
    Settings settings(words);
    // Building the player takes his settings, so finish can only come afterwards.
    if (!_band.try_emplace(name, &instrument, settings, unsigned(_band.size() + 1)).second)
        throw std::runtime_error("a second player " + name);
    settings.finish();
}

void Score::addDrum(std::string words) {
    const std::string name = takeWord(words), instrument = takeWord(words);
    Settings settings(words);
    // A further line with the same name finds the drummer already there and adds another layer to
    // his sound. His own settings are taken only when he is built, before Layer gets the rest.
    Player &drummer = _band.try_emplace(name, nullptr, settings, unsigned(_band.size() + 1)).first->second;
    Track sound;
    Layer(instrument, settings).addTo(sound);
    drummer.addToDrum(sound);
}

const Score::Part &Score::partNamed(const std::string &name) const {
    if (!_parts.contains(name) || !_parts.at(name).contains(chords))
        throw std::runtime_error("there is no part " + name + " with chords");
    return _parts.at(name);
}

void Score::beginPart(std::string words) {
    const std::string name = takeWord(words);
    Settings settings(words);
    const std::string model = settings.text("like", "");
    settings.finish();
    if (_parts.contains(name))
        throw std::runtime_error("a second part " + name);
    // A part like another starts as a full copy. Elements of a map stay where they are, so _part
    // and the pointers in _form outlast later insertions.
    _part = &_parts.emplace(name, model.empty() ? Part() : partNamed(model)).first->second;
    _written.clear();
}

void Score::addBars(const std::string &who, const std::string &words) {
    if (who != chords && !_band.contains(who))
        throw std::runtime_error("there is no player " + who);
    if (!_part || (who != chords && !_part->contains(chords)))
        throw std::runtime_error("bars follow the name of a part, the chords first");
    Bars &bars = (*_part)[who];
    // The first line for a player replaces what was copied from the model; further lines in the
    // same part append.
    if (_written.insert(who).second)
        bars.clear();
    Bar bar;
    // The added bar line closes the last bar like the others, so a line that ends in one itself is
    // refused for an empty bar.
    for (std::string left = words + " |", word; !(word = takeWord(left)).empty();) {
        if (word == "|" && bar.empty())
            throw std::runtime_error("an empty bar");
        if (word == "|") {
            bars.push_back(std::move(bar));
            bar.clear();
            continue;
        }
        if (who == chords)
            Chord{word};
        else if (word != hold && word != rest)
            _band.at(who).check(word);
        bar.push_back(word);
    }
    if (bars.size() > _part->at(chords).size())
        throw std::runtime_error("more bars than the part has");
}

void Score::addToForm(std::string words) {
    for (std::string name; !(name = takeWord(words)).empty();)
        _form.push_back(&partNamed(name));
}

// Through the whole piece.
Score::Bars Score::lineOf(const std::string &who) const {
    Bars bars;
    for (const Part *part : _form) {
        // Who has no line here gets a single bar of rest, repeated for as long as the chords last.
        // A copied line that is longer than the chords is cut.
        const Bars own = part->contains(who) ? part->at(who) : Bars{{rest}};
        for (std::size_t bar = 0; bar < part->at(chords).size(); ++bar)
            bars.push_back(own[bar % own.size()]);
    }
    return bars;
}

double Score::secondsAt(double bar) const {
    // The delay rises to _swing in the middle of a beat and falls back to 0 at its end. With tempo
    // 120 and swing 0.2, half a beat comes at 0.7 * 60 / 120 = 0.35 s instead of 0.25 s.
    const double beats = bar * _beats, within = beats - std::floor(beats);
    return (beats + _swing * (1 - std::abs(2 * within - 1))) * 60 / _tempo;
}

// The changes end with one behind the last bar.
std::vector<Stroke> Score::strokesOf(const Bars &bars, const std::vector<Change> &changes) const {
    std::vector<Stroke> strokes;
    bool sounds = false;
    for (std::size_t bar = 0; bar < bars.size(); ++bar)
        for (std::size_t index = 0, count = bars[bar].size(); index < count; ++index) {
            const std::string &word = bars[bar][index];
            // A hold keeps the state, so it prolongs a note even across a bar line, but stays
            // silent after a rest or at the start.
            if (word != hold)
                sounds = word != rest;
            if (!sounds)
                continue;
            if (word != hold) {
                const double place = placeOf(bar, index, count), start = secondsAt(place);
                // The first change lies at 0 and the last behind every word, so next is neither
                // the first element nor the end. The strokes point into changes, which must
                // outlive them.
                const auto next = std::ranges::upper_bound(changes, place, {}, &Change::bar);
                // Of eight words in four beats, index 2 is on a beat (2 * 4 % 8 = 0) and index 1
                // is not.
                const bool isOnBeat = index * std::size_t(_beats) % count == 0;
                strokes.push_back(
                    {word, start, 0, float(secondsAt(next->bar) - start), isOnBeat, &next[-1].chord, &next->chord});
            }
            strokes.back().length = float(secondsAt(placeOf(bar, index + 1, count)) - strokes.back().start);
        }
    return strokes;
}

Track Score::play() {
    if (_form.empty())
        throw std::runtime_error("no line says which parts to play");
    const Bars harmony = lineOf(chords);
    std::vector<Change> changes;
    for (std::size_t bar = 0; bar < harmony.size(); ++bar)
        for (std::size_t index = 0; index < harmony[bar].size(); ++index)
            changes.push_back({placeOf(bar, index, harmony[bar].size()), Chord(harmony[bar][index])});
    // The piece repeats, so its first chord follows the last bar.
    changes.push_back({double(harmony.size()), changes.front().chord});

    Track played;
    for (auto &[name, player] : _band) {
        for (const Stroke &stroke : strokesOf(lineOf(name), changes))
            player.play(stroke);
        player.mixDown(played);
    }
    addRoom(played, _room, 1.5f);

    // Whole frames times two make the length even, so what wraps round stays on its side.
    Track round(std::size_t(secondsAt(double(harmony.size())) * rate) * 2);
    for (std::size_t i = 0; i < played.size(); ++i)
        round[i % round.size()] += played[i];
    const float gain = gainOf(musicLoudness - overallLoudness(round));
    for (float &sample : round)
        sample *= gain;
    return round;
}

} // namespace sounds
