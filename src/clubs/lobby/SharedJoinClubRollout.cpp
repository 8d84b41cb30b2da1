/*
 * Destroys its own object once the player has a club, looking at the start and again at each
 * update of the player's "users" rows.
 */
#include "clubs/lobby/SharedJoinClubRollout.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedJoinClubRollout, Component) {}

Ref<SharedJoinClubRollout> SharedJoinClubRollout::Make() {
    return Helpers::create<SharedJoinClubRollout>("shared/sharedJoinClubRollout");
}

void SharedJoinClubRollout::started() {
    const auto leaveIfMember = [this](const auto &...) {
        if (Game::Me()->alliance())
            object().destroy();
    };
    listen(Game::Me()->getRowSet("users")->onUpdate, leaveIfMember);
    // A club that is there already needs no update to be noticed.
    leaveIfMember();
}
