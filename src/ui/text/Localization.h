#pragma once

#include "engine/value/Value.h"

#include <string>
#include <vector>

// The texts that come with the program, and so are there before any table is loaded. Their words stand in one
// place only: the files of the table "localizations" among the assets.
namespace Localization {

// The English text of the key "Source." and that name. `LocalizationLoader::GetLocalized` gives it translated.
struct FixedText {
    std::string_view name;

    std::string_view text() const;
    operator std::string_view() const { return text(); }
};

// Formats like `LocalizationLoader::GetLocalized`; a text that the values don't fit comes back unchanged.
std::string Localize(std::string_view format, const std::vector<engine::Value> &values = {});
// A value of `Localize` whose tags shall work.
struct Markup {
    std::string text;
};

// "Source.OKAY" for "OKAY"; a key that has small letters is complete.
std::string fullKey(std::string_view authoredKey);
// Null for a key that the program doesn't come with in that language.
const std::string *shippedText(const std::string &key, std::string_view language = "en");

inline constexpr FixedText APP_FRIEND{"APP_FRIEND"};
inline constexpr FixedText BLOCK_CONFIRM{"BLOCK_CONFIRM"};
inline constexpr FixedText UNFRIEND_CONFIRM{"UNFRIEND_CONFIRM"};
inline constexpr FixedText SEND_PIECE_CONFIRM{"SEND_PIECE_CONFIRM"};
inline constexpr FixedText BONUS_CODE_HAS_EXPIRED{"BONUS_CODE_HAS_EXPIRED"};
inline constexpr FixedText ALREADY_CLAIMED_CODE{"ALREADY_CLAIMED_CODE"};
inline constexpr FixedText CODE_ACCEPTED{"CODE_ACCEPTED"};
inline constexpr FixedText INVALID_BONUS_CODE{"INVALID_BONUS_CODE"};
inline constexpr FixedText ENTER_A_CODE{"ENTER_A_CODE"};
inline constexpr FixedText GIFT_SENT{"GIFT_SENT"};
inline constexpr FixedText CANCEL{"CANCEL"};
inline constexpr FixedText SELECTED_COUNT{"SELECTED_COUNT"};
inline constexpr FixedText SENT_A_GIFT{"SENT_A_GIFT"};
inline constexpr FixedText OKAY{"OKAY"};
inline constexpr FixedText TEXT_LENGTH{"TEXT_LENGTH"};
inline constexpr FixedText SELECT_ISSUE_TYPE{"SELECT_ISSUE_TYPE"};
inline constexpr FixedText ENTER_VALID_EMAIL{"ENTER_VALID_EMAIL"};
inline constexpr FixedText SUBJECT_LENGTH{"SUBJECT_LENGTH"};
inline constexpr FixedText GET_BACK_SOON{"GET_BACK_SOON"};
inline constexpr FixedText PERMABAN{"PERMABAN"};
inline constexpr FixedText TEXT_TOO_SHORT{"TEXT_TOO_SHORT"};
inline constexpr FixedText BAN_TIME_LEFT{"BAN_TIME_LEFT"};
inline constexpr FixedText ADD_PUZZLE_PIECE{"ADD_PUZZLE_PIECE"};
inline constexpr FixedText ADD_PUZZLE_PIECES{"ADD_PUZZLE_PIECES"};
inline constexpr FixedText COIN_BONUS{"COIN_BONUS"};
inline constexpr FixedText ADD_CLUB_CARD{"ADD_CLUB_CARD"};
inline constexpr FixedText CLOSE{"CLOSE"};
inline constexpr FixedText PUZZLE_COMPLETED{"PUZZLE_COMPLETED"};
inline constexpr FixedText PUZZLE_GROUP_COMPLETED{"PUZZLE_GROUP_COMPLETED"};
inline constexpr FixedText PUZZLE_PIECE_ASK{"PUZZLE_PIECE_ASK"};
inline constexpr FixedText PUZZLE_PIECE_ASK_CONFIRM{"PUZZLE_PIECE_ASK_CONFIRM"};
inline constexpr FixedText PUZZLE_FINISH_STREAK{"PUZZLE_FINISH_STREAK"};
inline constexpr FixedText BANNED_REASON{"BANNED_REASON"};
inline constexpr FixedText YOU_GOT_2{"YOU_GOT_2"};
inline constexpr FixedText SOMETHING_WENT_WRONG{"SOMETHING_WENT_WRONG"};
inline constexpr FixedText ENTER_SOMETHING{"ENTER_SOMETHING"};

} // namespace Localization
