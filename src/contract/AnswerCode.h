#pragma once

// What the game server's answer to a command has as "code".
namespace AnswerCode {

enum : int {
    Refused = 0,
    Done = 1,

    // The refusals for which the game has words of its own.
    ClubNameTaken = -2,
    ClubNameRefused = -5,
    ClubTooEarly = -9, // after the player's last one
    BonusCodeUnknown = -2,
    BonusCodeExpired = -3,
    BonusCodeUsedUp = -4,
    BonusCodeClaimed = -5,
    NetworkGiftsEnough = -5, // for today
    NetworkGiftAccepted = -6,
    LevelIsNewer = 2, // than the one that the designer has changed

    // These may answer any command, so no other refusal has their numbers.
    Claimed = -20,         // the player has taken that prize, perhaps elsewhere; all the player's rows come along
    PriceHasChanged = -21, // see ShownPrice
};

} // namespace AnswerCode
