#pragma once

// The settings that are read by the id of their row, not by name: `Helpers::settingInt(SettingId::PointsOfReveal)`.
// Each is named like its row in the table "settings".
namespace SettingId {

inline constexpr int ForcedLevels = 5;      // a list of level ids
inline constexpr int ExtraCardsBought = 32; // cards that one purchase adds
inline constexpr int LikeUsAddress = 33;
inline constexpr int FaqAddress = 36;
inline constexpr int PointsOfRemainingCards = 44; // a list; its last value repeats
inline constexpr int WinsBetweenPrizes = 61;
inline constexpr int SecondsBetweenPrizes = 65;
inline constexpr int ClubCardReward = 67;   // an expression
inline constexpr int RewardHerdPayout = 75; // an expression
inline constexpr int PuzzleCardReward = 78; // an expression
inline constexpr int CoinCardReward = 79;   // coins
inline constexpr int PointsOfReveal = 80;
inline constexpr int EventRewardHerdPayout = 81; // an expression
inline constexpr int PocketBoost = 82;           // a flag
inline constexpr int PocketBoostRepeats = 83;    // a flag
inline constexpr int CardsOfPocketBoost = 84;
inline constexpr int DailySaleTemplate = 88;
inline constexpr int QuickBuyTemplate = 90;
inline constexpr int QuickBuyCoinsCategory = 91;
inline constexpr int QuickBuyGemsCategory = 92;
inline constexpr int FrameRateOfPhones = 94;
inline constexpr int VerticalSync = 95;
inline constexpr int PointsOfBullseye = 110;
inline constexpr int SmallestPointsOnCard = 124; // the least share of a reward that is spread over cards
inline constexpr int LargestSavedDeck = 125;     // in the level editor
inline constexpr int SecondsOfSale = 129;        // until the carousel moves on
inline constexpr int LevelInPreGameDialog = 130; // 2 with the friends who have won it; 0 shows points instead
inline constexpr int NoPointsFlow = 131;
inline constexpr int SecondTopBar = 132;
inline constexpr int LevelDialogEndsGame = 133;
inline constexpr int SecondsOfLevelDialog = 134;
inline constexpr int NoSuitsOnCards = 135;    // a flag
inline constexpr int SizeOfLargeRank = 136;   // a vector
inline constexpr int LeastShareOfCoins = 142; // the lowest factor of a game's coins
inline constexpr int CoinsOfLeastShare = 143; // who owns as many finds the fewest
inline constexpr int OfferFullPocket = 144;   // a flag
inline constexpr int AcceptTermsSilently = 162;
inline constexpr int LossKeepsPointsBy = 203; // the divisor of the score; with 0 nothing is kept
inline constexpr int NoPocketCards = 204;     // a flag
inline constexpr int MatchCurrency = 206;     // whose icon celebrates a match of club cards
inline constexpr int ShotsOfPhaseOne = 211;
inline constexpr int ExtraCardsPerGame = 212; // purchases
inline constexpr int LanguagesForAll = 217;   // else only developers may choose
inline constexpr int SpriteResolutions = 382; // a list of definitions

} // namespace SettingId
