#pragma once

// The player's last answer about rating the game, as the column "rating_state" holds it.
enum class RatingState {
    NeverAsked,
    NotEnjoying,
    Enjoying, // and has given no stars yet
    FewStars,
    FiveStars,
    WentToStore,
    DeclinedStore,
    RemindLater,
    SettledBefore, // the first look found a rating, or a wish of the server not to ask
};

namespace Helpers {

RatingState MyRatingState();
// Tells the game server; -1 when no stars go with the answer.
void SendRatingState(RatingState state, int stars = -1);

} // namespace Helpers
