#pragma once

// How many coins lie on the cards of a game. The richer the player, the fewer.
namespace TableCoins {

// Chosen anew with each call. There is always room left for `besideTheTable` below "max_game_coins", beyond which coins
// would fly and not be paid.
int choose(double owned);

// The share of `most` for a player who owns that many coins.
int shareOf(int most, double owned);

// The most coins that a game brings in other ways: the coin card of a streak, the chest and the quick draw.
int besideTheTable();

} // namespace TableCoins
