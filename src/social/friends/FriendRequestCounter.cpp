/*
 * Counts the "friends" rows in the state "Asked" and shows the number on a badge. `created` hides
 * the badge, counts once, and has `count` run again after each change of the row set.
 */
#include "social/friends/FriendRequestCounter.h"

#include "core/contexts/Game.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"
#include "engine/text/Text.h"

using namespace engine;

REGISTER(FriendRequestCounter, Component) {
    field("_counter", &FriendRequestCounter::_counter).required();
}

void FriendRequestCounter::created() {
    _counter->setActive(false);
    // Without a player or the row set the badge stays hidden and nothing is listened to.
    if (const auto friends = Game::Me() ? Game::Me()->getRowSet("friends") : nullptr) {
        listen(friends->OnFrameAfterChange, [this] { count(); });
        count();
    }
}

void FriendRequestCounter::count() {
    const std::size_t requests = (*Game::Me())["friends"]->where("state", "=", "Asked")->count();
    _counter->setActive(requests > 0);
    if (requests > 0)
        _counter->componentBelow<Text>()->setText(std::to_string(requests));
}
