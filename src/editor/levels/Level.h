#pragma once

#include "engine/value/ValueMap.h"

#include <string>
#include <string_view>
#include <vector>

// A level's layout as records, the way its JSON holds them: the cards of each round, and the stacks of all rounds.
// What nobody replaces is written back as it was read, with the keys that the editor doesn't know.
class Level {
public:
    using Round = std::vector<engine::ValueMap>; // its cards

    // One empty round.
    Level() = default;
    // The same for a text that is no layout. A card without a stack record becomes a stack of one.
    explicit Level(std::string_view layout);

    const std::vector<Round> &rounds() const { return _rounds; }
    std::string layout() const;

private:
    std::vector<Round> _rounds{1};

public:
    void deleteRound(int index);
};
