/*
 * Builds a short sound from the lines of a recipe. Each layer line is mixed into the track as soon
 * as it is read, while settings lines only store the room and level for later. Then play adds the
 * room, evens out the loudness and hands the track over, so it can be called only once.
 */
#include "tools/sounds/Effect.h"

#include "tools/sounds/Layer.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace sounds {

void Effect::read(const std::string &line) {
    std::string rest = line;
    const std::string first = takeWord(rest);
    if (first.find('=') == std::string::npos)
        return Layer(first, Settings(rest)).addTo(_track);
    Settings settings(line);
    _room = settings.number("room", _room);
    _level = settings.number("level", _level);
    settings.finish();
    if (_level < lowestLevel || _level > highestLevel)
        throw std::runtime_error("at that level it would stand out from the other sounds");
}

Track Effect::play() {
    constexpr float highestPeak = 0.8f; // packing a sound makes its peaks a little higher
    constexpr float mostLostOnPhone = 7;
    addRoom(_track, _room, 0.6f);
    if (loudestMoment(_track) - loudestMoment(onPhone(_track)) > mostLostOnPhone)
        throw std::runtime_error("a phone's speaker hardly plays it: give it something above 400 Hz");
    // The smaller gain wins: a sound with a peak of 0.4 is at most doubled, even if it stays too
    // quiet.
    const float gain = std::min(gainOf(effectLoudness + _level - loudestMoment(_track)), highestPeak / peakOf(_track));
    for (float &sample : _track)
        sample *= gain;
    // Drops silence in pairs, so both channels keep the same length.
    while (!_track.empty() && std::abs(_track.back()) < 0.0005f && std::abs(_track[_track.size() - 2]) < 0.0005f)
        _track.resize(_track.size() - 2);
    return std::move(_track);
}

} // namespace sounds
