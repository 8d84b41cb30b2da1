/*
 * Listens to the player's "cards_drawn" stat and destroys its own object on an update that shows a
 * count above zero.
 */
#include "clubs/draws/SharedDrawCardRollout.h"

#include "core/contexts/Game.h"
#include "core/creation/Creation.h"
#include "data/player/User.h"
#include "data/rows/MarrowenRowSet.h"
#include "engine/object/Register.h"

using namespace engine;

REGISTER(SharedDrawCardRollout, Component) {}

Ref<SharedDrawCardRollout> SharedDrawCardRollout::Make() {
    return Helpers::create<SharedDrawCardRollout>("shared/sharedDrawCardRollout");
}

void SharedDrawCardRollout::started() {
    // The row is created if absent, so there is something to listen to before the first draw.
    listen((*Game::Me())["stats"]->getOrCreate({"cards_drawn"})->onUpdate, [this](const auto &drawn) {
        if (drawn->getInt("c") > 0)
            object().destroy();
    });
}
