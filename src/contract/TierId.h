#pragma once

// The ids of the rows of "tiered_rewards" that are tiers of the daily tournament. The highest of them is the row 1.
namespace TierId {

enum Id : int {
    None = -1,
    Lowest = 9,
    Leader = 10, // the first place: the next goal of a player in the highest tier
};

} // namespace TierId
