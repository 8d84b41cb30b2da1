/*
 * Finds the other player in the "friends" rows of the signed-in one, who must exist; an unreadable
 * state gives None.
 */
#include "data/player/Friendship.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/value/Enum.h"

Friendship Helpers::FriendshipWith(std::string_view userId) {
    const auto row = (*Game::Me())["friends"]->get({userId});
    return row ? engine::parseEnum<Friendship>(row->getString("state")).value_or(Friendship::None) : Friendship::None;
}
