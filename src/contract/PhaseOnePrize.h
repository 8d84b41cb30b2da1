#pragma once

// What the cards of a streak's first phase bring. Once the puzzle is complete, the piece's card brings coins instead.
namespace PhaseOnePrize {

enum Prize : int { CoinBonus, PuzzlePiece, ClubStack, GunShot };

} // namespace PhaseOnePrize
