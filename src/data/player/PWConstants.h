#pragma once

#include "engine/draw/Colour.h"

// The game's fixed numbers.
namespace PWConstants {

inline constexpr engine::Colour OnlineDisplayColour = engine::Colour::rgb(0x00ff00);
inline constexpr engine::Colour OfflineDisplayColour = engine::Colour::rgb(0xff0000);
inline constexpr int OfflineTimeout = 300; // seconds without a sign of life

// Power-ups.
inline constexpr int WILD_CARD_POWERUP_ID = 1;
inline constexpr int UNDO_POWERUP_ID = 10;
inline constexpr int EXTRA_CARDS_POWERUP_ID = 13;

// Kinds of events.
inline constexpr int PUZZLE_EVENT_ID = 4;

// Rows of the settings.
inline constexpr int EXTRA_CARD_PAYOUT = 32;             // how many cards the power-up adds
inline constexpr int DISABLE_POCKET_CARDS = 204;         // hides their area
inline constexpr int PHASE_ONE_SHOT_REWARD_COUNT = 211;  // shots of the first reward of a streak
inline constexpr int EXTRA_CARD_GAME_LIMIT = 212;        // purchases in one level
inline constexpr int ENABLE_MULTI_LINGUAL_SUPPORT = 217; // offers the choice of language to all players

} // namespace PWConstants
