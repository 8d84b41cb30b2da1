/*
 * Reads the player's stored rating answer as an enum, and sends a new one to the server as plain
 * numbers.
 */
#include "platform/rating/RatingState.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "server/commands/catalogue/SessionCommands.h"

RatingState Helpers::MyRatingState() {
    return RatingState(Game::Me()->personal()->getInt("rating_state"));
}

void Helpers::SendRatingState(RatingState state, int stars) {
    ServerBase::RatingStateUpdate(int(state), stars, nullptr);
}
