#pragma once

#include "tools/sounds/Track.h"

#include <istream>
#include <string>

namespace sounds {

// How loud every effect and every piece of music is made, in LUFS. An effect's `level` may move it, but only so far.
constexpr float effectLoudness = -20;
constexpr float musicLoudness = -24;
constexpr float lowestLevel = -8, highestLevel = 8;

// What the lines of a recipe describe: an effect or a piece of music. Mistakes are thrown as std::runtime_error.
class Recipe {
public:
    virtual ~Recipe() = default;

    virtual void read(const std::string &line) = 0;
    // Once, after the last line.
    virtual Track play() = 0;
};

// The finished sound. A mistake is named with the recipe's name and line.
Track playRecipe(std::istream &lines, const std::string &name);

} // namespace sounds
