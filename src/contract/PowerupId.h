#pragma once

// The ids of the rows of "power_ups", in the game table and in the player's row set.
namespace PowerupId {

enum Id : int {
    WildCard = 1,
    // The id of a pocket card is its rank.
    FirstPocketCard = 2,
    LastPocketCard = 9,
    Undo = 10,
    Reveal = 11,
    DoublePoints = 12,
    ExtraCards = 13, // bought when the deck has run out
    Shot = 14,
    DoubleShot = 15,
    HandfulOfCards = 16, // the extra cards of the power-up bar
    RewardHerd = 17,
    EventHerd = 19,
};

} // namespace PowerupId
