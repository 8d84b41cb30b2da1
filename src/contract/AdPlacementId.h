#pragma once

// The ids of the rows of "ad_placements".
namespace AdPlacementId {

enum Id : int {
    DoublePoints = 10, // after a win
    SavePoints = 11,   // after a loss
    Shop = 12,
    Interstitial = 13, // between games
};

} // namespace AdPlacementId
