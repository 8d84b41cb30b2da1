#pragma once

// The names by which the lobby's club board hands the cards that it has lifted to the club's screen; see
// `ABAnimation::PGet`. One is the player's own, the others were drawn by club mates.
namespace LiftedCards {

inline constexpr const char *own = "pendingCC";
inline constexpr const char *friendly[] = {"pending0", "pending1", "pending2", "pending3", "pending4"};

} // namespace LiftedCards
