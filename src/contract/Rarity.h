#pragma once

// The ids of the rows of "rarities". A power-up without one is in no pack.
namespace Rarity {

enum Id : int { Any = 0, Common = 1, Rare = 2, Epic = 3 };

} // namespace Rarity
