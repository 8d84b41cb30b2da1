#pragma once

// The ids of the rows of "currencies", in the game table and in the player's row set: `purse->get({Currency::Coins})`.
namespace Currency {

enum Id : int {
    CoinsFound = 0, // in the game being played; only the client has this row
    Gems = 1,
    Coins = 2,
    Experience = 3,
    EventTokens = 4, // progress in the calendar event
    TournamentPoints = 5,
    PuzzlePieces = 7, // that wait to be revealed
    ClubCash = 8,     // buys club cards in the shop
    ClubDraws = 9,
    PocketRefills = 10,

    // These are converted into power-ups.
    CommonPacks = 11,
    RarePacks = 12,
    EpicPacks = 13,
    Packs = 14, // of any rarity
};

} // namespace Currency
