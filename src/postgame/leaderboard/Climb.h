#pragma once

#include "engine/value/ValueList.h"
#include "engine/value/ValueMap.h"

#include <string>

// The rows of a leaderboard on which the player moves from an old place to a new one. The player stands in it twice,
// marked "myold" and "mynew"; or only at the old place, with the new rank, when nobody is passed.
struct Climb {
    struct Climber {
        std::string id;
        std::string name;
        double previousScore = 0;
        double newScore = 0;
    };

    // Each of the scores has "objectid", "rank", and the score as "delta". They stay as they are.
    Climb(const engine::ValueList &scores, const Climber &me);

    std::vector<engine::ValueMap> rows; // from the best down, with ranks that rise strictly
    engine::ValueMap myRecord;          // at the old place
    int myNewRank = 0;
};
