#pragma once

// What the cards of a streak's first phase bring. The coin bonus stands in for the puzzle piece: it is the same card.
namespace PhaseOnePrize {

enum Prize : int { CoinBonus, PuzzlePiece, ClubStack, GunShot };

} // namespace PhaseOnePrize
