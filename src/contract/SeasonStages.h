#pragma once

// The stages in which a seasonal event goes on, each with a reward at its end.
namespace SeasonStages {

inline constexpr int count = 3;
inline constexpr int days = 8;         // of each, in an advent calendar: an item a day
inline constexpr int missions = 5;     // of each, in a rescue
inline constexpr int firstMission = 9; // of a rescue; the ids of the others follow in their order

} // namespace SeasonStages
