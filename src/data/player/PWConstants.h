/*
 * Holds colours and a timeout of its own, and further names for ids that are defined elsewhere.
 * Those names take their values from the contract and settings headers, so they follow any change
 * there.
 */
#pragma once

#include "contract/EventType.h"
#include "contract/PowerupId.h"
#include "core/config/SettingId.h"
#include "engine/draw/Colour.h"

// The game's fixed numbers.
namespace PWConstants {

inline constexpr engine::Colour OnlineDisplayColour = engine::Colour::rgb(0x00ff00);
inline constexpr engine::Colour OfflineDisplayColour = engine::Colour::rgb(0xff0000);
inline constexpr int OfflineTimeout = 300; // seconds without a sign of life

// Second names of some ids.
inline constexpr int WILD_CARD_POWERUP_ID = PowerupId::WildCard;
inline constexpr int UNDO_POWERUP_ID = PowerupId::Undo;
inline constexpr int EXTRA_CARDS_POWERUP_ID = PowerupId::ExtraCards;
inline constexpr int PUZZLE_EVENT_ID = EventType::Puzzle;
// From here on the values are ids of settings, not what the settings say: EXTRA_CARD_GAME_LIMIT is
// the key to look up, not the limit itself.
inline constexpr int EXTRA_CARD_PAYOUT = SettingId::ExtraCardsBought;
inline constexpr int DISABLE_POCKET_CARDS = SettingId::NoPocketCards;
inline constexpr int PHASE_ONE_SHOT_REWARD_COUNT = SettingId::ShotsOfPhaseOne;
inline constexpr int EXTRA_CARD_GAME_LIMIT = SettingId::ExtraCardsPerGame;
inline constexpr int ENABLE_MULTI_LINGUAL_SUPPORT = SettingId::LanguagesForAll;

} // namespace PWConstants
