#pragma once

// The ids of the rows of "currencies", in the game table and in the player's row set: `purse->get({Currency::Coins})`.
namespace Currency {

inline constexpr int CoinsFound = 0; // in the game being played; only the client has this row
inline constexpr int Gems = 1;
inline constexpr int Coins = 2;
inline constexpr int Experience = 3;
inline constexpr int EventTokens = 4; // progress in the calendar event
inline constexpr int TournamentPoints = 5;
inline constexpr int PuzzlePieces = 7; // that wait to be revealed
inline constexpr int ClubCash = 8;     // buys club cards in the shop
inline constexpr int ClubDraws = 9;
inline constexpr int PocketRefills = 10;

// These are converted into power-ups.
inline constexpr int CommonPack = 11;
inline constexpr int RarePack = 12;
inline constexpr int EpicPack = 13;
inline constexpr int Pack = 14; // of any rarity

} // namespace Currency
