#pragma once

#include "engine/value/ValueMap.h"
#include "gameserver/store/Rows.h"
#include "gameserver/town/Entry.h"

#include <vector>

namespace gameserver {

// The room of an entry as it stands now, or as it stood at the end of its run: real players and neighbours, or their
// clubs. Others are on it once they have scored. Equal scores share a rank.
class Leaderboard {
public:
    explicit Leaderboard(const Entry &entry);

    const Entry entry;

    // With the entry's own, and without it; the best first.
    std::vector<Score> all() const;
    const std::vector<Score> &others() const { return _others; }
    const Score &own() const { return _own; }

    // The rank that the entry has, or would have with that score.
    std::int64_t rank() const { return rankWith(_own.points); }
    std::int64_t rankWith(std::int64_t points) const;
    // Of anybody on it.
    std::int64_t rankOf(const Score &score) const { return rankWith(score.points) + (_own.points > score.points); }

    // As the game reads a line of a leaderboard. The game also gets the row of that player or club.
    engine::ValueMap show(const Score &score) const;

private:
    Score _own;
    std::vector<Score> _others;
};

} // namespace gameserver
