#pragma once

#include "engine/value/ValueMap.h"

#include <cstdint>
#include <vector>

namespace gameserver {

class Leaderboard;
struct Score;

// The tiers of a tournament, and what it takes at this moment to enter each: the tier's "least_score", and a rank
// among the best "cohort_max" of the leaderboard. So the bounds rise through the day, as the others score.
class Tiers {
public:
    explicit Tiers(const Leaderboard &board);

    struct Tier {
        engine::Value row; // of "tiered_rewards"
        std::int64_t enterScore = 0;
    };
    // The tier that these points reach, and the one above it. Null when there is none.
    const Tier *reached(std::int64_t points) const;
    const Tier *above(std::int64_t points) const;

    // As the game reads them: the tiers around these points, and the rank. Each tier names those of the friends
    // (ids, ascending) who are in it.
    engine::ValueMap describe(std::int64_t points, const std::vector<std::int64_t> &friends = {}) const;

private:
    // The tier of one of the others, as that player is told: there the entry's own score is among the rivals.
    const Tier *tierOf(const Score &other) const;

    const Leaderboard &_board;
    std::vector<Tier> _tiers; // the lowest first
};

} // namespace gameserver
